import { useIsFocused, useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import { useEffect, useState } from 'react';

import type { RouteParamList } from '@/navigation/routes';
import { isFresh } from '@/stores/wallet/loading';
import { useActiveAccount, useMultiNetworkBalance, useWalletStore } from '@/stores/walletStore';

export type LoadState = 'running' | 'done' | 'failed';

/** What an account has on both networks, as the home screen knows it; loaded when that is old. */
export function useHoldings(accountId: string) {
  const { balance } = useMultiNetworkBalance(accountId);
  const [loadState, setLoadState] = useState<LoadState>('running');
  const { popToTop } = useNavigation<NativeStackNavigationProp<RouteParamList>>();
  const isFocused = useIsFocused();
  const isLeftOver = useActiveAccount()?.id !== accountId && isFocused;

  // Another tab can change or delete the account, and what is sent or received here is the active one's
  useEffect(() => {
    if (isLeftOver) popToTop();
  }, [isLeftOver, popToTop]);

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
