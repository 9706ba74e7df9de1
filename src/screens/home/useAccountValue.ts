import { useDeferredValue, useMemo } from 'react';

import { knownUsdValues } from '@/services/network/balances/assetValues';
import { useMultiNetworkBalance } from '@/stores/walletStore';

/** Of both networks, as far as it is known. */
export function useAccountValue(accountId: string) {
  const balance = useDeferredValue(useMultiNetworkBalance(accountId).balance);
  return useMemo(() => balance && knownUsdValues(balance), [balance]);
}
