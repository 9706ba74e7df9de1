import { startTransition, useEffect, useState } from 'react';

import { useCurrentBalance } from '@/components/assets/useCurrentBalance';
import { useAuth } from '@/stores/auth/AuthProvider';
import { useNetworkStore } from '@/stores/networkStore';
import type { LoadState } from '@/stores/wallet/types';
import { useActiveAccount, useWalletStore } from '@/stores/walletStore';
import { yieldToEventLoop } from '@/utils/async/processInChunks';

const wallet = useWalletStore.getState;

/** The active account, loaded whenever another one takes its place or somebody comes back to look at it. */
export function useHomeAccount() {
  const { updateActivity } = useAuth();
  const account = useActiveAccount();
  const accountId = account?.id;
  const [walletRead, showWalletRead] = useState<LoadState>('running');
  const setWalletRead = (state: LoadState) => startTransition(() => showWalletRead(state));
  const isWalletLoading = walletRead === 'running';
  const { loadState, isUpdating, reload } = useCurrentBalance(
    isWalletLoading ? undefined : accountId,
  );
  const isLoaded = loadState !== 'running';
  const [isRefreshing, setIsRefreshing] = useState(false);

  // The home screen is what brings the stored wallet into the store
  useEffect(() => {
    updateActivity();
    void readWallet().then(setWalletRead);
  }, [updateActivity]);

  useEffect(() => {
    if (accountId && !isWalletLoading) void useNetworkStore.getState().refreshNetworkStatus();
  }, [accountId, isWalletLoading]);

  useEffect(() => {
    if (accountId && isLoaded) void loadTheRest(accountId);
  }, [accountId, isLoaded]);

  function readWalletAgain(): void {
    setWalletRead('running');
    void readWallet().then(setWalletRead);
  }

  /** Asked for by a person, who knows that something changed. */
  async function refresh(): Promise<void> {
    updateActivity();
    setIsRefreshing(true);
    if (accountId) {
      void useNetworkStore.getState().refreshNetworkStatus();
      await reload();
    }
    setIsRefreshing(false);
  }

  return { account, walletRead, readWalletAgain, loadState, isUpdating, isRefreshing, refresh };
}

async function readWallet(): Promise<LoadState> {
  await wallet().initialize();
  return !wallet().wallet && wallet().lastError !== null ? 'failed' : 'done';
}

/** What can wait until the value is there. */
async function loadTheRest(accountId: string): Promise<void> {
  await yieldToEventLoop(); // drawing the balance has had this one
  const { loadAccountTransactions, loadIlumoName } = wallet();
  await Promise.all([loadAccountTransactions(accountId), loadIlumoName(accountId)]);
}
