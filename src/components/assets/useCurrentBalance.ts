import { useEffect, useState } from 'react';

import { useVisibility } from '@/components/hooks/useVisibility';
import { AVAILABLE_NETWORKS } from '@/services/network/networks';
import type { LoadState } from '@/stores/wallet/types';
import { useMultiNetworkBalance, useWalletStore } from '@/stores/walletStore';
import { retryWithBackoff } from '@/utils/async/retryWithBackoff';

/**
 * An account's balance on both networks. Returns the last known balance at once, and reloads it whenever the screen
 * becomes visible or `reloadKey` changes. Retries until the balance is complete.
 */
export function useCurrentBalance(accountId = '', reloadKey?: unknown) {
  const { balance, isLoading, isRefreshing, hasLoadedNetworks, error } =
    useMultiNetworkBalance(accountId);
  const load = useWalletStore((state) => state.loadMultiNetworkBalance);
  const { isVisible } = useVisibility();
  const [updates, setUpdates] = useState(0);

  useEffect(() => {
    if (!accountId || !isVisible) return;
    return retryWithBackoff(async () => {
      await load(accountId);
      return isComplete(accountId);
    });
  }, [accountId, isVisible, load, reloadKey, updates]);

  const isRunning = isLoading || !hasLoadedNetworks;
  const loadState: LoadState = isRunning ? 'running' : error !== null ? 'failed' : 'done';
  return {
    balance,
    loadState,
    /** Also true while the balance is refreshed in the background. */
    isUpdating: isRunning || isRefreshing,
    /** For users who ask for it. */
    reload: () => load(accountId, true),
    /** For changes that the user hasn't asked for (see `NewTransactions`). */
    update: () => setUpdates((last) => last + 1),
  };
}

function isComplete(accountId: string): boolean {
  const { multiNetworkBalance: balance, multiNetworkBalanceError: error } =
    useWalletStore.getState().accountStates[accountId] ?? {};
  if (!balance || error) return false;
  const { sourceNetworks, lacksTokens, hasMoreTokens, lacksPrices, lacksDetails } = balance;
  const hasGaps = (lacksTokens && !hasMoreTokens) || lacksPrices || lacksDetails;
  return !hasGaps && AVAILABLE_NETWORKS.every((id) => sourceNetworks.includes(id));
}
