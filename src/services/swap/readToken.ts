import type { SwapToken } from './types';

/** An ARC-200 token keeps its decimals in one byte. */
const MOST_DECIMALS = 255;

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
  const isCountable = Number.isInteger(decimals) && decimals >= 0 && decimals <= MOST_DECIMALS;
  if (!isCountable || !Number.isSafeInteger(id)) return undefined;
  return {
    id,
    symbol: String(symbol ?? ''),
    name: String(name ?? ''),
    decimals,
    logoUrl: logos.find((logo): logo is string => typeof logo === 'string' && logo !== ''),
    verified: token.verified,
  };
}
