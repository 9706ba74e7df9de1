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

function rootOf(navigation: Navigation): Navigation {
  const parent = navigation.getParent<Navigation>();
  return parent ? rootOf(parent) : navigation;
}

/**
 * Opens the first screen of a tab, or another one directly above it, and closes the others there. A screen with unsaved
 * work can prevent that (`usePreventRemove`), and is then shown instead, where it asks the user.
 */
export function openOnTabRoot(navigation: Navigation, tab: string, screen: string): void {
  const root = rootOf(navigation);
  const stack = () => stateOf(stateOf(root.getState(), 'Main'), tab);
  const hasOtherScreens = () => {
    const above = stack()?.routes.slice(1) ?? [];
    return above.length > 1 || above.some(({ name }) => name !== screen);
  };
  const target = stack()?.key;
  if (target && hasOtherScreens()) root.dispatch({ ...StackActions.popToTop(), target });
  const inTab = hasOtherScreens() ? undefined : { screen, params: undefined, initial: false };
  root.navigate('Main', { screen: tab, params: inTab });
}
