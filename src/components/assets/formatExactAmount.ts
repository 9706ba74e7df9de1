import { formatAssetBalance } from '@/utils/numbers/formatting';

/** All digits of an amount: a history is no place for rounding. */
export const formatExactAmount = (amount: bigint | number, decimals: number): string =>
  formatAssetBalance(amount, decimals, { decimals });
