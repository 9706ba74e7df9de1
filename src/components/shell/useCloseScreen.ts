import {
  type NavigationProp,
  StackActions,
  useNavigation,
  useRoute,
} from '@react-navigation/native';

import type { RouteParamList } from '@/navigation/routes';

/** Returns a function that closes this screen, even if a link or a dApp has opened another one above it. */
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
