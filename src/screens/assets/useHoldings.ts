import { useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import { useEffect } from 'react';

import { useCurrentBalance } from '@/components/assets/useCurrentBalance';
import { useVisibility } from '@/components/hooks/useVisibility';
import type { AssetRouteParams, RouteParamList } from '@/navigation/routes';
import { useActiveAccount } from '@/stores/walletStore';

/**
 * What an account has on both networks, for a screen that is left once another account is the active one. A link can
 * ask for the open screen once more: then its parameters are new, though they say the same.
 */
export function useHoldings(params: AssetRouteParams) {
  const { accountId } = params;
  const { popToTop } = useNavigation<NativeStackNavigationProp<RouteParamList>>();
  const { isFocused } = useVisibility();
  const isLeftOver = useActiveAccount()?.id !== accountId && isFocused;

  // Another tab can change or delete the account, and what is sent or received here is the active one's
  useEffect(() => {
    if (isLeftOver) popToTop();
  }, [isLeftOver, popToTop]);

  return useCurrentBalance(accountId, params);
}
