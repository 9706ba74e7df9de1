import type { SwapQuote, SwapToken } from '@/services/swap/types';
import {
  formatAssetBalance,
  formatFixed,
  formatMinimum,
  formatNumber,
} from '@/utils/numbers/formatting';

const FRACTION_DIGITS = 6;

/** Shown instead of an unknown number. */
export const UNKNOWN = '-';

export const NO_TOKENS =
  'The tokens that can be swapped could not be loaded. Check your connection.';

/** The price impact in percent, from which on it is shown as an error. */
export const HIGH_IMPACT = 3;

const withMaxDecimals = (decimals: number) => ({ decimals, minDecimals: 0 });

/** Formats base units as whole tokens. */
export function amountText(
  amount: bigint | string,
  decimals: number,
  digits = FRACTION_DIGITS,
): string {
  if (!/^\d+$/.test(String(amount))) return String(amount ?? UNKNOWN);
  return formatAssetBalance(BigInt(amount), decimals, withMaxDecimals(Math.min(decimals, digits)));
}

export const tokenText = (amount: bigint | string, { decimals, symbol }: SwapToken) =>
  `${amountText(amount, decimals)} ${symbol}`;

/** Of what a quote promises. Shorter, and never rounded up. */
export const quotedText = (amount: string, { decimals, symbol }: SwapToken) =>
  `${formatMinimum(BigInt(amount), decimals)} ${symbol}`;

export const rateText = (rate: number) => formatNumber(rate, withMaxDecimals(FRACTION_DIGITS));

export const percentText = (percent: number) => `${rateText(percent)}%`;

/** Repeated where the swap is signed: the quote is often below the screen or behind the keyboard. */
export const priceWarning = ({ priceImpact = 0 }: SwapQuote) =>
  priceImpact < HIGH_IMPACT
    ? undefined
    : `High price impact: you may lose ${formatFixed(priceImpact, 2)}% of the value`;

export const usdText = (value?: number) => (value ? `~$${formatFixed(value, 2)}` : '');

export const toWholeTokens = (amount: bigint | string, decimals: number) =>
  Number(amount) / 10 ** decimals;
