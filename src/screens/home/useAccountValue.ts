import { useDeferredValue, useMemo } from 'react';

import { accountUsdValue, networkUsdValues } from '@/services/network/balances/assetValues';
import type { NetworkId } from '@/services/network/networks';
import { useCurrentNetwork } from '@/stores/networkStore';
import { useAccountBalance, useMultiNetworkBalance } from '@/stores/walletStore';

export interface AccountValue {
  /** In USD. */
  total: number;
  /** A network that never answered is missing. */
  perNetwork?: Partial<Record<NetworkId, number>>;
}

/** Of both networks or, until they have answered, of the current one as far as it is known. */
export function useAccountValue(accountId: string): AccountValue | undefined {
  const merged = useDeferredValue(useMultiNetworkBalance(accountId).balance);
  const single = useAccountBalance(accountId).balance;
  const networkId = useCurrentNetwork();
  return useMemo(() => {
    if (!merged) return single && { total: accountUsdValue(single, networkId) };
    const values = networkUsdValues(merged);
    return {
      total: Object.values(values).reduce((sum, value) => sum + value, 0),
      perNetwork: Object.fromEntries(
        Object.keys(merged.perNetworkAmounts).map((id) => [id, values[id as NetworkId]]),
      ),
    };
  }, [merged, single, networkId]);
}
