import { useEffect } from 'react';

import { useVisibility } from '@/components/hooks/useVisibility';
import { useClaimableStore, useVisibleClaimableCount } from '@/stores/claimableStore';
import { retryWithBackoff } from '@/utils/async/retryWithBackoff';

interface AllowancesProps {
  address: string;
  isRefreshing: boolean;
  onCount: (count: number) => void;
}

const allowances = useClaimableStore.getState;

/** Loads an account's allowances whenever somebody comes to look or refreshes, and counts those that aren't hidden. */
export function Allowances({ address, isRefreshing, onCount }: AllowancesProps) {
  const { isVisible } = useVisibility();
  const count = useVisibleClaimableCount();
  const isKnown = useClaimableStore(
    ({ currentAccountAddress, isLoading, lastError }) =>
      currentAccountAddress === address && !isLoading && lastError === null,
  );

  useEffect(() => {
    if (isRefreshing || !isVisible) return;
    return retryWithBackoff(async () => {
      await allowances().fetchApprovals(address);
      return allowances().lastError === null;
    });
  }, [address, isRefreshing, isVisible]);

  useEffect(() => {
    if (isKnown) onCount(count);
  }, [isKnown, count, onCount]);

  return null;
}
