import {
  knownValue,
  type NativePrices,
  totalAmount,
} from '@/services/network/balances/assetValues';
import type { SourceBalance } from '@/services/network/types';
import { formatCurrency, formatExactAmount } from '@/utils/numbers/formatting';
import { shortNetworkName } from '@/services/network/networks';

export const unknownText = '--';

/** For example "Zun + Algorand". */
export const networksText = (sources: readonly SourceBalance[]): string =>
  [...new Set(sources.map(({ networkId }) => shortNetworkName(networkId)))].join(' + ');

/** The exact total amount of an asset and its twins. */
export function amountText(sources: readonly SourceBalance[]): string {
  const { amount, decimals, isKnown } = totalAmount(sources);
  return isKnown ? formatExactAmount(amount, decimals) : unknownText;
}

/** The value of a token without a price is unknown, not 0. */
export function valueText(sources: readonly SourceBalance[], prices: NativePrices): string {
  const { value, isPartial } = knownValue(sources, prices);
  if (isPartial && value === 0) return 'No price';
  return `${isPartial ? 'More than ' : ''}${formatCurrency(value)} USD`;
}
