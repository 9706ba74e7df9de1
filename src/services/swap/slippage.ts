import { settings } from '@/services/preferences/settings';
import type { SwapQuote } from './types';

/** In percent: by how much the output of a swap may be below the quoted one. */
export const DEFAULT_SLIPPAGE = 1;

export const isValidSlippage = (percent: number) => settings.slippage.check(percent) !== undefined;

export async function getStoredSlippage(): Promise<number> {
  try {
    return (await settings.slippage.load()) ?? DEFAULT_SLIPPAGE;
  } catch (error) {
    console.error('Error loading slippage preference:', error);
    return DEFAULT_SLIPPAGE;
  }
}

/** Never rejects: if it can't be stored, the tolerance still applies to the current swap. */
export async function storeSlippage(percent: number): Promise<void> {
  try {
    await settings.slippage.save(percent);
  } catch (error) {
    console.error('Error saving slippage preference:', error);
  }
}

/** In a smaller amount, for example of a token without decimals, each base unit is a notable part. */
export const FEW_UNITS = 1000n;

/** The minimum that a swap with the quoted `output` must bring. Rounded down, as providers do, but up for few units. */
export function minimumAfterSlippage(output: bigint, percent: number): bigint {
  const exact = output * (100_000_000n - BigInt(Math.round(percent * 1_000_000)));
  return (exact + (output < FEW_UNITS ? 99_999_999n : 0n)) / 100_000_000n;
}

/**
 * Adds what helps to the `reason` for a refusal, if the tolerance was less than one base unit: only the quoted amount
 * was accepted then.
 */
export function withToleranceHint(reason: string, quote?: SwapQuote): string {
  // Of a single one, no tolerance allows fewer
  const isTooLow =
    quote?.outputAmount === quote?.minimumOutputAmount && Number(quote?.outputAmount) > 1;
  return isTooLow
    ? `${reason}. Your slippage tolerance is less than one piece of what you buy, so a higher one helps`
    : reason;
}
