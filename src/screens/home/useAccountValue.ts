import { useDeferredValue, useMemo } from 'react';

import { knownUsdValues } from '@/services/network/balances/assetValues';
import { useMultiNetworkBalance } from '@/stores/walletStore';

/** Of both networks, as far as it is known. A new balance is drawn as deferred work, a moment after it arrived. */
export function useAccountValue(accountId: string) {
  const { balance: newest } = useMultiNetworkBalance(accountId);
  const balance = useDeferredValue(newest);
  const value = useMemo(() => balance && knownUsdValues(balance), [balance]);
  return { value, isArriving: !balance && !!newest };
}
