import { formatAssetBalance } from '@/utils/numbers/formatting';

/** Formats an amount with all its decimals, as a history must not round amounts. */
export const formatExactAmount = (amount: bigint | number, decimals: number): string =>
  formatAssetBalance(amount, decimals, { decimals });
