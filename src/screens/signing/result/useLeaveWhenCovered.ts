import { CommonActions, useNavigation, useRoute } from '@react-navigation/native';
import { useEffect } from 'react';

/**
 * Removes this screen from its stack once another one is opened above it. Whoever goes back from a new payment would
 * otherwise see the result of an earlier one, and could take it for that of the new one.
 */
export function useLeaveWhenCovered(): void {
  const navigation = useNavigation();
  const { key } = useRoute();
  useEffect(
    () =>
      navigation.addListener('blur', () =>
        navigation.dispatch((state) => {
          const routes = state.routes.filter((route) => route.key !== key);
          const isCovered = state.routes.at(-1)?.key !== key;
          return CommonActions.reset(
            isCovered ? { ...state, routes, index: routes.length - 1 } : state,
          );
        }),
      ),
    [navigation, key],
  );
}
