import { overHttps } from '@/platform/pictures/overHttps';
import { isDecimals } from '@/utils/numbers/decimalAmount';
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

/** An entry of a provider's list. Nothing when its amounts couldn't be counted. */
export function readToken({
  id,
  symbol,
  name,
  logos,
  ...token
}: ListedToken): SwapToken | undefined {
  const decimals = Number(token.decimals ?? NaN);
  if (!isDecimals(decimals) || !Number.isSafeInteger(id)) return undefined;
  const logo = logos.find((value): value is string => typeof value === 'string' && value !== '');
  return {
    id,
    symbol: String(symbol ?? ''),
    name: String(name ?? ''),
    decimals,
    logoUrl: logo && overHttps(logo),
    verified: token.verified,
  };
}
