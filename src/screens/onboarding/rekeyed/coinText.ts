import type { DiscoveredAuthAccount } from '@/services/accounts/discovery/discoveredAccounts';
import { getNetworkConfig } from '@/services/network/networks';
import { formatNativeBalance } from '@/utils/numbers/formatting';

const LEAST_SHOWN = 1_000n;

/** An account's coins with so many digits after the point. */
export function coinText({ balance, networkId }: DiscoveredAuthAccount, decimals: number): string {
  const amount =
    balance < LEAST_SHOWN
      ? '< 0.001'
      : formatNativeBalance(balance, undefined, { decimals, showTrailingZeros: true });
  return `${amount} ${getNetworkConfig(networkId).currency}`;
}

export const assetText = (count: number) => `${count} asset${count === 1 ? '' : 's'}`;
