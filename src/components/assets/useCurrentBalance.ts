import { useEffect } from 'react';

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

  useEffect(() => {
    if (!accountId || !isVisible) return;
    return retryWithBackoff(async () => {
      await load(accountId);
      return isComplete(accountId);
    });
  }, [accountId, isVisible, load, reloadKey]);

  const isRunning = isLoading || !hasLoadedNetworks;
  const loadState: LoadState = isRunning ? 'running' : error !== null ? 'failed' : 'done';
  return {
    balance,
    loadState,
    /** Also true while the balance is refreshed in the background. */
    isUpdating: isRunning || isRefreshing,
    reload: () => load(accountId, true),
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
