import { useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import { useEffect } from 'react';

import { useCurrentBalance } from '@/components/assets/useCurrentBalance';
import { useVisibility } from '@/components/hooks/useVisibility';
import type { AssetRouteParams, RouteParamList } from '@/navigation/routes';
import { useActiveAccount, useWalletStore } from '@/stores/walletStore';

/**
 * The account's balances on both networks. The screen closes if another account becomes the active one. If a link
 * opens the same screen again, `params` is a new object with equal values, and the balances are loaded again.
 */
export function useHoldings(params: AssetRouteParams) {
  const { accountId } = params;
  const { popToTop } = useNavigation<NativeStackNavigationProp<RouteParamList>>();
  const { isFocused } = useVisibility();
  const activeId = useActiveAccount()?.id;
  // Right after the first set-up, a link may open the screen earlier
  const isWalletLoaded = useWalletStore(({ wallet }) => wallet !== null);
  const isOutdated = isWalletLoaded && activeId !== accountId && isFocused;

  // Another tab can change or delete the active account, and the screen's buttons send and receive with that one
  useEffect(() => {
    if (isOutdated) popToTop();
  }, [isOutdated, popToTop]);

  return useCurrentBalance(accountId, params);
}
