import { upgradeToHttps } from '@/platform/pictures/upgradeToHttps';
import type { NetworkId } from '@/services/network/networks';
import { disambiguateSymbol } from '@/services/network/tokens/lookalikeNames';
import { isValidDecimals } from '@/utils/numbers/decimalAmount';
import { sanitizeText } from '@/utils/sanitizeText';
import type { SwapToken } from './types';

interface ListedToken {
  id: number;
  symbol?: unknown;
  name?: unknown;
  decimals?: unknown;
  /** The best first. */
  logos: unknown[];
  verified?: boolean;
}

/**
 * An entry of a provider's list. Nothing when its amounts couldn't be counted. One that is called what a known token
 * is called carries its id wherever it is named, whatever the provider vouches for.
 */
export function readToken(
  { id, name, logos, ...token }: ListedToken,
  networkId: NetworkId,
): SwapToken | undefined {
  const decimals = Number(token.decimals ?? NaN);
  if (!isValidDecimals(decimals) || !Number.isSafeInteger(id)) return undefined;
  const logo = logos.find((value): value is string => typeof value === 'string' && value !== '');
  const named = sanitizeText(String(token.symbol ?? ''));
  const symbol = disambiguateSymbol(named, id, networkId);
  return {
    id,
    symbol,
    name: sanitizeText(String(name ?? '')),
    decimals,
    logoUrl: logo && upgradeToHttps(logo),
    verified: symbol === named && token.verified,
  };
}
