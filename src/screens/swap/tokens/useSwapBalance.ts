import { useMemo } from 'react';

import { useCurrentBalance } from '@/components/assets/useCurrentBalance';
import { extractNetworkBalance } from '@/services/network/balances/multiNetworkBalance';
import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import type { AccountBalance } from '@/services/network/types';

/** The account's balance on the network of the swap, which may differ from the active one. */
export function useSwapBalance(accountId: string, networkId: NetworkId) {
  const { balance: merged, loadState, isUpdating, reload } = useCurrentBalance(accountId);
  const balance = useMemo((): AccountBalance | undefined => {
    const part = merged && extractNetworkBalance(networkId, merged)?.balance;
    if (!part || !getNetworkConfig(networkId).features.arc200) return part;
    const { lacksTokens, hasMoreTokens } = merged;
    return { ...part, lacksTokens, hasMoreTokens };
  }, [merged, networkId]);
  const isLoaded = loadState === 'done' && !!merged?.sourceNetworks.includes(networkId);
  return {
    balance,
    /** The balance is from an earlier load: a new one is still loading, or has failed. */
    isStale: isUpdating || !isLoaded,
    hasFailed: !balance && loadState !== 'running',
    reload,
  };
}

export async function readBalance(
  address: string,
  networkId: NetworkId,
): Promise<AccountBalance | undefined> {
  try {
    return await NetworkService.getInstance(networkId).getAccountBalance(address);
  } catch (error) {
    console.error('Error loading network balance:', error);
    return undefined;
  }
}
