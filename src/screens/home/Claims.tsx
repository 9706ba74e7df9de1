import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { lazy, Suspense, useState } from 'react';

import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { useStableCallback } from '@/components/hooks/useStableCallback';
import type { RouteParamList } from '@/navigation/routes';
import { readClaimCount, writeClaimCount } from '@/services/claims/claimMemory';
import { ClaimableBanner } from './ClaimableBanner';

const Allowances = lazy(async () => ({ default: (await import('./Allowances')).Allowances }));

/**
 * Announces what an account can claim. The asset list lies beneath: until the answer is there the last one stands, so
 * that nothing moves under a finger at every start.
 */
export function Claims({ address, isRefreshing }: { address: string; isRefreshing: boolean }) {
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  const last = useDebouncedQuery(address, async () => ({ count: await readClaimCount(address) }));
  const [found, setFound] = useState<number>();
  const tell = useStableCallback((count: number) => {
    if (count !== found) void writeClaimCount(address, count).catch(() => {});
    setFound(count);
  });
  const count = found ?? last.data?.count ?? 0;
  return (
    <>
      <Suspense>
        <Allowances address={address} isRefreshing={isRefreshing} onCount={tell} />
      </Suspense>
      {count > 0 && <ClaimableBanner count={count} onPress={() => navigate('ClaimableTokens')} />}
    </>
  );
}
