import {
  type NavigationProp,
  type NavigationState,
  type PartialState,
  StackActions,
} from '@react-navigation/native';

type State = NavigationState | PartialState<NavigationState>;
type Navigation = NavigationProp<Record<string, object | undefined>>;

const stateOf = (parent: State | undefined, route: string): State | undefined =>
  parent?.routes.find(({ name }) => name === route)?.state;

/**
 * Opens a screen directly above the first screen of its tab, and closes the others there. A screen with unsaved work can
 * prevent that (`usePreventRemove`), and is then shown instead, where it asks the user.
 */
export function openOnTabRoot(navigation: Navigation, tab: string, screen: string): void {
  const stack = () => stateOf(stateOf(navigation.getState(), 'Main'), tab);
  const hasOtherScreens = () => {
    const above = stack()?.routes.slice(1) ?? [];
    return above.length > 1 || above.some(({ name }) => name !== screen);
  };
  const target = stack()?.key;
  if (target && hasOtherScreens()) navigation.dispatch({ ...StackActions.popToTop(), target });
  const inTab = hasOtherScreens() ? undefined : { screen, params: undefined, initial: false };
  navigation.navigate('Main', { screen: tab, params: inTab });
}
