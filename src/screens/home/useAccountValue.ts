import { useDeferredValue, useMemo } from 'react';

import { knownUsdValues } from '@/services/network/balances/assetValues';
import { useMultiNetworkBalance } from '@/stores/walletStore';

/**
 * The account's value on both networks, as far as it is known. A new balance is rendered with a deferred update.
 * `isDeferred` is true while the first one is pending.
 */
export function useAccountValue(accountId: string) {
  const { balance: latest } = useMultiNetworkBalance(accountId);
  const balance = useDeferredValue(latest);
  const value = useMemo(() => balance && knownUsdValues(balance), [balance]);
  return { value, isDeferred: !balance && !!latest };
}
