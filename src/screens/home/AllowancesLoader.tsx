import { useEffect } from 'react';

import { useVisibility } from '@/components/hooks/useVisibility';
import { useClaimableStore, useVisibleClaimableCount } from '@/stores/claimableStore';
import { retryWithBackoff } from '@/utils/async/retryWithBackoff';

interface AllowancesLoaderProps {
  address: string;
  isRefreshing: boolean;
  onCount: (count: number) => void;
}

const claimableStore = useClaimableStore.getState;

/**
 * Loads the account's allowances whenever the user returns to the screen or refreshes it, and reports how many aren't hidden.
 * It doesn't wait until the app is unlocked: a first banner would move the visible asset list.
 */
export function AllowancesLoader({ address, isRefreshing, onCount }: AllowancesLoaderProps) {
  const { isFocused, isForeground } = useVisibility();
  const isOpen = isFocused && isForeground;
  const count = useVisibleClaimableCount();
  const isLoaded = useClaimableStore(
    ({ currentAccountAddress, isLoading, lastError }) =>
      currentAccountAddress === address && !isLoading && lastError === null,
  );

  useEffect(() => {
    if (isRefreshing || !isOpen) return;
    return retryWithBackoff(async () => {
      await claimableStore().fetchApprovals(address);
      return claimableStore().lastError === null;
    });
  }, [address, isRefreshing, isOpen]);

  useEffect(() => {
    if (isLoaded) onCount(count);
  }, [isLoaded, count, onCount]);

  return null;
}
