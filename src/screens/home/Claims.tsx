import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';

import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { useStableCallback } from '@/components/hooks/useStableCallback';
import { lazyComponent } from '@/components/ui/lazyComponent';
import type { RouteParamList } from '@/navigation/routes';
import { readClaimCount, writeClaimCount } from '@/services/claims/claimStorage';
import { ClaimableBanner } from './ClaimableBanner';

const AllowancesLoader = lazyComponent('AllowancesLoader', () => import('./AllowancesLoader'));

/** How long the asset list of a new account may wait for the first count, in ms. */
const FIRST_COUNT_LIMIT = 2500;

interface ClaimsProps {
  address: string;
  isRefreshing: boolean;
  /** Called once it is known whether there is a banner. */
  onReady: () => void;
}

/**
 * Shows a banner if the account can claim tokens. It is above the asset list, so until the current count has loaded,
 * it uses the one of the last start: otherwise the list would move at every start.
 */
export function Claims({ address, isRefreshing, onReady }: ClaimsProps) {
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  const stored = useDebouncedQuery(address, async () => ({ count: await readClaimCount(address) }));
  const [current, setCurrent] = useState<number>();
  const handleCount = useStableCallback((count: number) => {
    if (count !== current) void writeClaimCount(address, count).catch(() => {});
    setCurrent(count);
  });
  const count = current ?? stored.data?.count;
  const isFirstCount = !!stored.data && count === undefined;
  const isReady = count !== undefined;
  const handleReady = useStableCallback(onReady);

  useEffect(() => {
    if (isReady) handleReady();
  }, [isReady, handleReady]);

  useEffect(() => {
    if (!isFirstCount) return;
    const timer = setTimeout(() => handleCount(0), FIRST_COUNT_LIMIT);
    return () => clearTimeout(timer);
  }, [isFirstCount, handleCount]);

  return (
    <>
      <AllowancesLoader address={address} isRefreshing={isRefreshing} onCount={handleCount} />
      {!!count && <ClaimableBanner count={count} onPress={() => navigate('ClaimableTokens')} />}
    </>
  );
}
