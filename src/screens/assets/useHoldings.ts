import { useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import { useEffect, useState } from 'react';

import type { RouteParamList } from '@/navigation/routes';
import { isFresh } from '@/stores/wallet/loading';
import { useAccounts, useMultiNetworkBalance, useWalletStore } from '@/stores/walletStore';

export type LoadState = 'running' | 'done' | 'failed';

/** What an account has on both networks, as the home screen knows it; loaded when that is old. */
export function useHoldings(accountId: string) {
  const { balance } = useMultiNetworkBalance(accountId);
  const [loadState, setLoadState] = useState<LoadState>('running');
  const { popToTop } = useNavigation<NativeStackNavigationProp<RouteParamList>>();
  const exists = useAccounts().some(({ id }) => id === accountId);

  // Another tab can delete the account while its screen stays open
  useEffect(() => {
    if (!exists) popToTop();
  }, [exists, popToTop]);

  useEffect(() => {
    void load(accountId, false).then(setLoadState);
  }, [accountId]);

  async function reload(): Promise<void> {
    setLoadState('running');
    setLoadState(await load(accountId, true));
  }

  return { balance, loadState, reload };
}

async function load(accountId: string, force: boolean): Promise<LoadState> {
  const startedAt = Date.now();
  await useWalletStore.getState().loadMultiNetworkBalance(accountId, force);
  const { multiNetworkBalanceLastUpdated: loadedAt = 0 } =
    useWalletStore.getState().accountStates[accountId] ?? {};
  return loadedAt >= startedAt || (!force && isFresh(loadedAt)) ? 'done' : 'failed';
}
