import { startTransition, useEffect, useState } from 'react';

import type { LoadState } from '@/components/assets/LoadNotice';
import { useAuth } from '@/stores/auth/AuthProvider';
import { useNetworkStore } from '@/stores/networkStore';
import { useActiveAccount, useWalletStore } from '@/stores/walletStore';
import { nextTurn } from '@/utils/async/inTurns';

const wallet = useWalletStore.getState;

/** The active account, loaded whenever another one takes its place. */
export function useHomeAccount() {
  const { updateActivity } = useAuth();
  const account = useActiveAccount();
  const accountId = account?.id;
  const [walletRead, setWalletRead] = useState<LoadState>('running');
  const isWalletLoading = walletRead === 'running';
  const [isRefreshing, setIsRefreshing] = useState(false);
  const [lastLoad, setLastLoad] = useState<{ accountId: string; state: LoadState }>();

  // The home screen is what brings the stored wallet into the store
  useEffect(() => {
    updateActivity();
    void readWallet();
  }, [updateActivity]);

  useEffect(() => {
    if (accountId && !isWalletLoading) void load(accountId, false);
  }, [accountId, isWalletLoading]);

  async function readWallet(): Promise<void> {
    await wallet().initialize();
    const hasFailed = !wallet().wallet && wallet().lastError !== null;
    startTransition(() => setWalletRead(hasFailed ? 'failed' : 'done'));
  }

  function readWalletAgain(): void {
    setWalletRead('running');
    void readWallet();
  }

  /** The value first; what can wait is asked for only while the account is still the active one. */
  async function load(accountId: string, force: boolean): Promise<void> {
    const { loadMultiNetworkBalance, loadAccountTransactions, loadIlumoName } = wallet();
    void useNetworkStore.getState().refreshNetworkStatus();
    const report = (state: LoadState) => startTransition(() => setLastLoad({ accountId, state }));
    report('running');
    await loadMultiNetworkBalance(accountId, force);
    if (wallet().wallet?.activeAccountId !== accountId) return;
    const hasFailed = Boolean(wallet().accountStates[accountId]?.lastError);
    report(hasFailed ? 'failed' : 'done');
    await nextTurn(); // drawing the balance has had this one
    await Promise.all([loadAccountTransactions(accountId), loadIlumoName(accountId)]);
  }

  /** Asked for by a person, who knows that something changed. */
  async function refresh(): Promise<void> {
    updateActivity();
    setIsRefreshing(true);
    if (accountId) await load(accountId, true);
    setIsRefreshing(false);
  }

  const loadState = lastLoad?.accountId === accountId ? lastLoad?.state : undefined;
  return {
    account,
    walletRead,
    readWalletAgain,
    loadState: loadState ?? 'running',
    isRefreshing,
    refresh,
  };
}
