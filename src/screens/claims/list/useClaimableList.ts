/*
 * Decides when the claimable list of an account is fetched and tells the screen how that is going.
 * The claimed ids arrive as route parameters, move into state and then drive a chain of delayed
 * reloads. While that chain runs, a ref keeps the focus effect from fetching as well. The list
 * itself stays in the claimable store, so callers get only status flags and functions from here.
 */
import {
  type NavigationProp,
  type RouteProp,
  useFocusEffect,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { useCallback, useEffect, useRef, useState } from 'react';

import { useRefresh } from '@/components/hooks/useRefresh';
import { useRegularRetry } from '@/components/hooks/useRegularRetry';
import type { RouteParamList } from '@/navigation/routes';
import { useClaimableError, useClaimableLoading, useClaimableStore } from '@/stores/claimableStore';

/**
 * The delays before the list is loaded again after a claim. The claim may not be confirmed yet, and the token index
 * includes it even later.
 */
const RELOAD_DELAYS_MS = [8000, 5000];

const store = useClaimableStore.getState;

/** Loads the list when the screen is opened or visited again, by pull-to-refresh, and a while after a claim. */
export function useClaimableList(address: string | undefined) {
  const navigation = useNavigation<NavigationProp<RouteParamList, 'ClaimableTokens'>>();
  const { params } = useRoute<RouteProp<RouteParamList, 'ClaimableTokens'>>();
  // The parameters are read on the first render only, and kept in state because the effect below
  // clears them from the route.
  const [claimed, setClaimed] = useState(
    params?.pendingRefresh && address ? { address, ids: params.claimedItemIds ?? [] } : undefined,
  );
  // A claim counts only for the account that made it. Switching accounts suspends it, and
  // switching back starts the delays from the beginning.
  const pendingClaim = claimed?.address === address ? claimed : undefined;
  const skipFocusReload = useRef(false);
  const [hasStarted, setHasStarted] = useState(false);
  const isLoading = useClaimableLoading();
  const hasError = useClaimableError() !== null;

  useFocusEffect(
    useCallback(() => {
      setHasStarted(true);
      if (!address) return;
      const isCached = store().currentAccountAddress === address;
      // On opening, this effect runs before the one that sets the ref, so the first load happens
      // even with a claim pending. A list held for another account is fetched regardless of the
      // ref.
      if (!skipFocusReload.current || !isCached) void store().fetchApprovals(address);
    }, [address]),
  );

  useEffect(() => {
    if (!pendingClaim) return;
    navigation.setParams({ pendingRefresh: undefined, claimedItemIds: undefined });
    skipFocusReload.current = true;
    // Clearing the timer cannot stop a fetch that is already under way, so this flag keeps its
    // result from scheduling more or ending a newer wait.
    let isCurrent = true;
    let timer: ReturnType<typeof setTimeout>;
    // The first reload comes after 8000 ms. If a claimed id is still listed, a second follows 5000
    // ms after that one finished, and then the wait ends whatever the list holds.
    const scheduleReload = ([delay, ...laterDelays]: number[]) => {
      timer = setTimeout(async () => {
        await store().fetchApprovals(pendingClaim.address);
        if (!isCurrent) return;
        const isListed = store().claimableItems.some(({ id }) => pendingClaim.ids.includes(id));
        if (isListed && laterDelays.length > 0) scheduleReload(laterDelays);
        else setClaimed(undefined);
      }, delay);
    };
    scheduleReload(RELOAD_DELAYS_MS);
    return () => {
      isCurrent = skipFocusReload.current = false;
      clearTimeout(timer);
    };
  }, [pendingClaim, navigation]);

  const hasFailed = hasError && hasStarted;
  // No retry is offered while a load is running or without an address.
  const canRetry = hasFailed && !isLoading && address;
  useRegularRetry(canRetry ? () => store().fetchApprovals(address, true) : undefined);
  const reload = async () => address && store().fetchApprovals(address);
  const refreshing = useRefresh(reload);
  return {
    isPending: pendingClaim !== undefined,
    isLoading: isLoading || !hasStarted,
    /** Ignores a failure of the home screen to load the list. */
    hasFailed,
    reload,
    ...refreshing,
  };
}
