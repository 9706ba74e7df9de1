import { useEffect, useState } from 'react';

import { useVisibility } from '@/components/hooks/useVisibility';
import { useReconnections } from '@/platform/http/reconnections';
import { AVAILABLE_NETWORKS } from '@/services/network/networks';
import { isOutdated } from '@/stores/wallet/loading';
import type { LoadState } from '@/stores/wallet/types';
import { useMultiNetworkBalance, useWalletStore } from '@/stores/walletStore';
import { retryWithBackoff } from '@/utils/async/retryWithBackoff';

/**
 * An account's balance on both networks. Returns the last known balance at once, and reloads it whenever the screen
 * becomes visible, `reloadKey` changes or a lost connection is back. Retries until the balance is complete.
 */
export function useCurrentBalance(accountId = '', reloadKey?: unknown) {
  const { balance, isLoading, isRefreshing, hasLoadedNetworks, error } =
    useMultiNetworkBalance(accountId);
  const load = useWalletStore((state) => state.loadMultiNetworkBalance);
  const { isVisible } = useVisibility();
  const [changedAt, setChangedAt] = useState(0);
  const reconnections = useReconnections();

  useEffect(() => {
    if (!accountId || !isVisible) return;
    return retryWithBackoff(async () => {
      await load(accountId);
      return isBalanceComplete(accountId, changedAt);
    });
  }, [accountId, isVisible, load, reloadKey, changedAt, reconnections]);

  const isRunning = isLoading || !hasLoadedNetworks;
  const loadState: LoadState = isRunning ? 'running' : error !== null ? 'failed' : 'done';
  return {
    balance,
    loadState,
    /** Also true while the balance is refreshed in the background. */
    isUpdating: !!accountId && (isRunning || isRefreshing),
    /** For users who ask for it. */
    reload: () => load(accountId, true),
    /** For changes that the user hasn't asked for (see `NewTransactions`). */
    update: () => setChangedAt(Date.now()),
  };
}

/** Whether everything was loaded, after `changedAt` if it is given. Otherwise `useCurrentBalance` retries. */
export function isBalanceComplete(accountId: string, changedAt = 0): boolean {
  const state = useWalletStore.getState().accountStates[accountId];
  const balance = state?.multiNetworkBalance;
  if (!balance || state.multiNetworkBalanceError) return false;
  // The store doesn't load twice in a row, and may have asked the networks just before the change
  if (isOutdated(state.multiNetworkBalanceLastUpdated, changedAt)) return false;
  const { sourceNetworks, lacksTokens, hasMoreTokens, lacksPrices, lacksDetails } = balance;
  const hasGaps = (lacksTokens && !hasMoreTokens) || lacksPrices || lacksDetails;
  return !hasGaps && AVAILABLE_NETWORKS.every((id) => sourceNetworks.includes(id));
}
