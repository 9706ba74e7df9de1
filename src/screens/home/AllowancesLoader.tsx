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
 * Loads the account's allowances whenever the screen becomes visible or is refreshed, and reports how many aren't
 * hidden. At the start it already loads them behind the lock screen: a first banner would move the visible asset list.
 */
export function AllowancesLoader({ address, isRefreshing, onCount }: AllowancesLoaderProps) {
  const { isFocused, isForeground, isLocked } = useVisibility();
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
  }, [address, isRefreshing, isOpen, isLocked]);

  useEffect(() => {
    if (isLoaded) onCount(count);
  }, [isLoaded, count, onCount]);

  return null;
}
