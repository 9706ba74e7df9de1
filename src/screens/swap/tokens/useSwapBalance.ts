import { useMemo } from 'react';

import { useCurrentBalance } from '@/components/assets/useCurrentBalance';
import { extractNetworkBalance } from '@/services/network/balances/multiNetworkBalance';
import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import type { AccountBalance } from '@/services/network/types';

/** What the account has on the swap's network, whichever is active. */
export function useSwapBalance(accountId: string, networkId: NetworkId) {
  const { balance: merged, loadState, isUpdating, reload } = useCurrentBalance(accountId);
  const balance = useMemo((): AccountBalance | undefined => {
    const part = merged && extractNetworkBalance(networkId, merged)?.balance;
    const lacksTokens = merged?.lacksTokens && getNetworkConfig(networkId).features.arc200;
    return part && { ...part, ...(lacksTokens && { lacksTokens }) };
  }, [merged, networkId]);
  const hasAnswered = loadState === 'done' && !!merged?.sourceNetworks.includes(networkId);
  return {
    balance,
    /** What it was before: the network has not answered since. */
    isOld: isUpdating || !hasAnswered,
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
