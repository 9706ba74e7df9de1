import { settings } from '@/services/preferences/settings';

/** Percent of the quoted output by which a swap may fall short. */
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

/** Never fails: a tolerance that can't be kept still holds for the swap at hand. */
export async function storeSlippage(percent: number): Promise<void> {
  try {
    await settings.slippage.save(percent);
  } catch (error) {
    console.error('Error saving slippage preference:', error);
  }
}

/** The least that a swap quoted at `output` accepts. */
export const lessSlippage = (output: bigint, percent: number): bigint =>
  (output * (100_000_000n - BigInt(Math.round(percent * 1_000_000)))) / 100_000_000n;
