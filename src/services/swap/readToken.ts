import { upgradeToHttps } from '@/platform/pictures/upgradeToHttps';
import type { NetworkId } from '@/services/network/networks';
import { disambiguateSymbol } from '@/services/network/tokens/lookalikeNames';
import { isValidDecimals } from '@/utils/numbers/decimalAmount';
import { quoteUnlessName, sanitizeSymbol } from '@/utils/sanitizeText';
import type { SwapToken } from './types';

interface ListedToken {
  id: number;
  symbol?: unknown;
  name?: unknown;
  decimals?: unknown;
  /** In order of preference. */
  logos: unknown[];
  verified?: boolean;
}

/**
 * Reads an entry of a provider's token list. Undefined if its decimals or its id are invalid. A token with the symbol
 * of another, well-known one gets its id added to the symbol and isn't shown as verified, whatever the provider says.
 */
export function readToken(
  { id, name, logos, ...token }: ListedToken,
  networkId: NetworkId,
): SwapToken | undefined {
  const decimals = Number(token.decimals ?? NaN);
  if (!isValidDecimals(decimals) || !Number.isSafeInteger(id)) return undefined;
  const logo = logos.find((value): value is string => typeof value === 'string' && value !== '');
  const listedSymbol = sanitizeSymbol(String(token.symbol ?? ''));
  const symbol = disambiguateSymbol(listedSymbol, id, networkId);
  return {
    id,
    symbol,
    name: quoteUnlessName(String(name ?? '')),
    decimals,
    logoUrl: logo && upgradeToHttps(logo),
    verified: symbol === listedSymbol && token.verified,
  };
}
