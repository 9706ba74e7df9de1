import { settings } from '@/services/preferences/settings';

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

/** The minimum that a swap with the quoted `output` must bring. */
export const minimumAfterSlippage = (output: bigint, percent: number): bigint =>
  (output * (100_000_000n - BigInt(Math.round(percent * 1_000_000)))) / 100_000_000n;
