import { overHttps } from '@/platform/pictures/overHttps';
import type { NetworkId } from '@/services/network/networks';
import { distinctSymbol } from '@/services/network/tokens/borrowedNames';
import { isDecimals } from '@/utils/numbers/decimalAmount';
import { outsideText } from '@/utils/tidyText';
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
  if (!isDecimals(decimals) || !Number.isSafeInteger(id)) return undefined;
  const logo = logos.find((value): value is string => typeof value === 'string' && value !== '');
  const named = outsideText(String(token.symbol ?? ''));
  const symbol = distinctSymbol(named, id, networkId);
  return {
    id,
    symbol,
    name: outsideText(String(name ?? '')),
    decimals,
    logoUrl: logo && overHttps(logo),
    verified: symbol === named && token.verified,
  };
}
