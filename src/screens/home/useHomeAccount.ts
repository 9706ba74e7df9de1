import { startTransition, useEffect, useState } from 'react';

import { useCurrentBalance } from '@/components/assets/useCurrentBalance';
import { useRefresh } from '@/components/hooks/useRefresh';
import { useReconnections } from '@/platform/http/reconnections';
import { useAuth } from '@/stores/auth/AuthProvider';
import { useNetworkStore } from '@/stores/networkStore';
import type { LoadState } from '@/stores/wallet/types';
import { useActiveAccount, useWalletStore } from '@/stores/walletStore';
import { yieldToEventLoop } from '@/utils/async/processInChunks';

const walletStore = useWalletStore.getState;

/** The active account. Its balance is loaded whenever the account changes or the screen becomes visible. */
export function useHomeAccount() {
  const { updateActivity } = useAuth();
  const account = useActiveAccount();
  const accountId = account?.id;
  const [walletLoadState, updateWalletLoadState] = useState<LoadState>('running');
  const setWalletLoadState = (state: LoadState) =>
    startTransition(() => updateWalletLoadState(state));
  const isWalletLoading = walletLoadState === 'running';
  const { loadState, isUpdating, reload, update } = useCurrentBalance(
    isWalletLoading ? undefined : accountId,
  );
  const isLoaded = loadState !== 'running';

  // The home screen loads the stored wallet into the store
  useEffect(() => {
    updateActivity();
    void readWallet().then(setWalletLoadState);
  }, [updateActivity]);

  const reconnections = useReconnections();
  useEffect(() => {
    const { status, currentNetwork, refreshNetworkStatus } = useNetworkStore.getState();
    const isStarting = status[currentNetwork].lastSync === 0; // then the start is just checking it
    if (accountId && !isStarting) void refreshNetworkStatus();
  }, [accountId, reconnections]);

  useEffect(() => {
    if (accountId && isLoaded) void loadDetails(accountId);
  }, [accountId, isLoaded]);

  function retryWallet(): void {
    setWalletLoadState('running');
    void readWallet().then(setWalletLoadState);
  }

  /** Called when the user pulls the list down or retries. */
  const { isRefreshing, refresh } = useRefresh(async () => {
    updateActivity();
    if (!accountId) return;
    void useNetworkStore.getState().refreshNetworkStatus();
    await reload();
  });

  return {
    account,
    walletLoadState,
    retryWallet,
    loadState,
    isUpdating,
    isRefreshing,
    refresh,
    update,
  };
}

async function readWallet(): Promise<LoadState> {
  await walletStore().initialize();
  return !walletStore().wallet && walletStore().lastError !== null ? 'failed' : 'done';
}

/** Loads data that can wait until the balance is visible. */
async function loadDetails(accountId: string): Promise<void> {
  await yieldToEventLoop(); // let the balance render first
  const { loadAccountTransactions, loadIlumoName } = walletStore();
  await Promise.all([loadAccountTransactions(accountId), loadIlumoName(accountId)]);
}
