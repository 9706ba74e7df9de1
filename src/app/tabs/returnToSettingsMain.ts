import { type NavigationProp, type ParamListBase, StackActions } from '@react-navigation/native';

/**
 * Closes the other screens of the settings tab. A screen with unsaved work can prevent that (`usePreventRemove`), and
 * then stays open and asks the user.
 */
export function returnToSettingsMain(
  navigation: Pick<NavigationProp<ParamListBase>, 'getState' | 'dispatch'>,
) {
  const stack = navigation.getState().routes.find(({ name }) => name === 'Settings')?.state;
  if (stack?.key && stack.routes.length > 1) {
    navigation.dispatch({ ...StackActions.popToTop(), target: stack.key });
  }
}
