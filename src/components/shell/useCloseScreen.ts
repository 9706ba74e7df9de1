import {
  type NavigationProp,
  StackActions,
  useNavigation,
  useRoute,
} from '@react-navigation/native';

import type { RouteParamList } from '@/navigation/routes';

/** Closes this very screen, not the top one: another app may have opened one above it at any moment. */
export function useCloseScreen(): () => void {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const { key } = useRoute();
  return () => {
    const stack = navigation.getState();
    const index = stack.routes.findIndex((route) => route.key === key);
    if (index > 0) navigation.dispatch({ ...StackActions.pop(), source: key, target: stack.key });
    else if (index === 0) navigation.navigate('Main', { screen: 'Home' });
  };
}
