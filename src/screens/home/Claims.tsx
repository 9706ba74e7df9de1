import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useState } from 'react';

import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { useStableCallback } from '@/components/hooks/useStableCallback';
import { lazyComponent } from '@/components/ui/lazyComponent';
import type { RouteParamList } from '@/navigation/routes';
import { readClaimCount, writeClaimCount } from '@/services/claims/claimStorage';
import { ClaimableBanner } from './ClaimableBanner';

const AllowancesLoader = lazyComponent('AllowancesLoader', () => import('./AllowancesLoader'));

/**
 * Shows a banner if the account can claim tokens. It is above the asset list, so until the current count has loaded,
 * it uses the one of the last start: otherwise the list would move at every start.
 */
export function Claims({ address, isRefreshing }: { address: string; isRefreshing: boolean }) {
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  const stored = useDebouncedQuery(address, async () => ({ count: await readClaimCount(address) }));
  const [current, setCurrent] = useState<number>();
  const handleCount = useStableCallback((count: number) => {
    if (count !== current) void writeClaimCount(address, count).catch(() => {});
    setCurrent(count);
  });
  const count = current ?? stored.data?.count ?? 0;
  return (
    <>
      <AllowancesLoader address={address} isRefreshing={isRefreshing} onCount={handleCount} />
      {count > 0 && <ClaimableBanner count={count} onPress={() => navigate('ClaimableTokens')} />}
    </>
  );
}
