import { appStorage } from '@/platform/storage/appStorage';

const KEY = '@zun_wallet_slippage_tolerance';

/** Percent of the quoted output by which a swap may fall short. */
export const DEFAULT_SLIPPAGE = 1;

export const isValidSlippage = (percent: number) => percent > 0 && percent <= 50;

export async function getStoredSlippage(): Promise<number> {
  try {
    const stored = parseFloat((await appStorage.getItem(KEY)) ?? '');
    return isValidSlippage(stored) ? stored : DEFAULT_SLIPPAGE;
  } catch (error) {
    console.error('Error loading slippage preference:', error);
    return DEFAULT_SLIPPAGE;
  }
}

/** Never fails: a tolerance that can't be kept still holds for the swap at hand. */
export async function storeSlippage(percent: number): Promise<void> {
  try {
    await appStorage.setItem(KEY, String(percent));
  } catch (error) {
    console.error('Error saving slippage preference:', error);
  }
}

/** The least that a swap quoted at `output` accepts. */
export const lessSlippage = (output: bigint, percent: number): bigint =>
  (output * (100_000_000n - BigInt(Math.round(percent * 1_000_000)))) / 100_000_000n;
