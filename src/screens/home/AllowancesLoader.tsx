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
 * hidden.
 */
export function AllowancesLoader({ address, isRefreshing, onCount }: AllowancesLoaderProps) {
  const { isVisible } = useVisibility();
  const count = useVisibleClaimableCount();
  const isLoaded = useClaimableStore(
    ({ currentAccountAddress, isLoading, lastError }) =>
      currentAccountAddress === address && !isLoading && lastError === null,
  );

  useEffect(() => {
    if (isRefreshing || !isVisible) return;
    return retryWithBackoff(async () => {
      await claimableStore().fetchApprovals(address);
      return claimableStore().lastError === null;
    });
  }, [address, isRefreshing, isVisible]);

  useEffect(() => {
    if (isLoaded) onCount(count);
  }, [isLoaded, count, onCount]);

  return null;
}
