/*
 * Keeps one account's claimable list fresh and reports the state of loading to the screen. Two
 * effects share the skipsFocus ref: one fetches on focus, the other sets the ref and takes over
 * with timed fetches after a claim. Results go to the claimable store, and the status flags
 * returned here are derived from that store and from local state.
 */
import {
  type NavigationProp,
  type RouteProp,
  useFocusEffect,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { useCallback, useEffect, useRef, useState } from 'react';

import type { RouteParamList } from '@/navigation/routes';
import { useClaimableError, useClaimableLoading, useClaimableStore } from '@/stores/claimableStore';

/** A claim is not waited for, and the index hears of it later still. */
const DELAYS = [8000, 5000];

const store = useClaimableStore.getState;

/** Keeps the list up to date: on arrival, on return, when pulled, and a while after a claim. */
export function useClaimableLoads(address: string | undefined) {
  const navigation = useNavigation<NavigationProp<RouteParamList, 'ClaimableTokens'>>();
  const { params } = useRoute<RouteProp<RouteParamList, 'ClaimableTokens'>>();
  const [claimed, setClaimed] = useState(
    params?.pendingRefresh && address ? { address, ids: params.claimedItemIds ?? [] } : undefined,
  );
  // Derived on each render, so a change of address at once hides the pending state and makes the
  // effect below clean up.
  const awaited = claimed?.address === address ? claimed : undefined;
  const [isRefreshing, setIsRefreshing] = useState(false);
  const skipsFocus = useRef(false);
  const [hasBegun, setHasBegun] = useState(false);
  const isLoading = useClaimableLoading();
  const hasError = useClaimableError() !== null;

  useFocusEffect(
    useCallback(() => {
      // Until the first focus, the hook reports loading and no failure, whatever an earlier load
      // left in the store.
      setHasBegun(true);
      if (!address) return;
      const isHeld = store().currentAccountAddress === address;
      if (!skipsFocus.current || !isHeld) void store().fetchApprovals(address);
    }, [address]),
  );

  useEffect(() => {
    if (!awaited) return;
    // Clearing the parameters keeps a later mount of this route from taking the same claim for a
    // new one.
    navigation.setParams({ pendingRefresh: undefined, claimedItemIds: undefined });
    skipsFocus.current = true;
    let isCurrent = true;
    let timer: ReturnType<typeof setTimeout>;
    const lookAgain = ([delay, ...later]: number[]) => {
      timer = setTimeout(async () => {
        await store().fetchApprovals(awaited.address);
        if (!isCurrent) return;
        // One remaining id is enough to look again. With no ids at all this is false, so the wait
        // ends after the first fetch.
        const isListed = store().claimableItems.some(({ id }) => awaited.ids.includes(id));
        if (isListed && later.length > 0) lookAgain(later);
        else setClaimed(undefined);
      }, delay);
    };
    lookAgain(DELAYS);
    return () => {
      // Resetting the ref lets the next focus fetch again, both after the wait has ended and after
      // a change of account.
      isCurrent = skipsFocus.current = false;
      clearTimeout(timer);
    };
  }, [awaited, navigation]);

  const reload = async () => address && store().fetchApprovals(address);
  return {
    isPending: awaited !== undefined,
    isLoading: isLoading || !hasBegun,
    /** Whether Home could load them says nothing here. */
    hasFailed: hasError && hasBegun,
    isRefreshing,
    reload,
    // Without an address, reload resolves without a request, so the indicator is switched off
    // again right away.
    async refresh() {
      setIsRefreshing(true);
      await reload();
      setIsRefreshing(false);
    },
  };
}
