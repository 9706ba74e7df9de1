import { formatCoins } from '@/utils/numbers/formatting';
import { getNetworkConfig, type NetworkId } from './networks';

/**
 * An amount of a network's coin, by default with all six decimals. A text is shown as it is. The network of a
 * transaction that somebody else has built may be unknown.
 */
export function formatCoinsWithSymbol(
  amount: bigint | number | string,
  networkId?: NetworkId,
  format: (amount: bigint | number) => string = formatCoins,
): string {
  const text = typeof amount === 'string' ? amount : format(amount);
  return `${text} ${networkId ? getNetworkConfig(networkId).currency : 'TOKEN'}`;
}
