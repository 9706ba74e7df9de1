import { type NavigationProp, type ParamListBase, StackActions } from '@react-navigation/native';

/**
 * The tab shows its first screen, whatever was left open on it. Its stack goes back by a request of its own:
 * a screen that must not go unasked can stop that, and is in sight then with its question.
 */
export function returnToSettingsMain(
  navigation: Pick<NavigationProp<ParamListBase>, 'getState' | 'dispatch'>,
) {
  const stack = navigation.getState().routes.find(({ name }) => name === 'Settings')?.state;
  if (stack?.key && stack.routes.length > 1) {
    navigation.dispatch({ ...StackActions.popToTop(), target: stack.key });
  }
}
