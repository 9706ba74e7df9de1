import type { SwapToken } from '@/services/swap/types';
import { formatAssetBalance, formatNumber, getUserLocale } from '@/utils/numbers/formatting';

const FRACTION_DIGITS = 6;

/** Stands for a figure that is not known. */
export const UNKNOWN = '-';

export const NO_TOKENS =
  'The tokens that can be swapped could not be loaded. Check your connection.';

const upTo = (decimals: number) => ({ decimals, minDecimals: 0, locale: getUserLocale() });

/** Base units as whole tokens, in the device's number format like everything about swapping. */
export function amountText(
  amount: bigint | string,
  decimals: number,
  digits = FRACTION_DIGITS,
): string {
  if (!/^\d+$/.test(String(amount))) return String(amount ?? UNKNOWN);
  return formatAssetBalance(BigInt(amount), decimals, upTo(Math.min(decimals, digits)));
}

export const tokenText = (amount: bigint | string, { decimals, symbol }: SwapToken) =>
  `${amountText(amount, decimals)} ${symbol}`;

export const rateText = (rate: number) => formatNumber(rate, upTo(FRACTION_DIGITS));

export const usdText = (value?: number) =>
  value ? `~$${formatNumber(value, { ...upTo(2), showTrailingZeros: true })}` : '';

export const inWholeTokens = (amount: bigint | string, decimals: number) =>
  Number(amount) / 10 ** decimals;
