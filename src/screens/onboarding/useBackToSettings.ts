import { CommonActions, useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback } from 'react';

/**
 * A screen of the settings that was opened from another tab is the only one in their stack. This adds the settings'
 * main screen below it, so that the user can go back to it.
 */
export function useBackToSettings(): void {
  const navigation = useNavigation();
  useFocusEffect(
    useCallback(() => {
      const { routes = [], routeNames = [] } = navigation.getState() ?? {};
      const [route, ...others] = routes;
      const isInSettings = (routeNames as string[]).includes('SettingsMain');
      if (!isInSettings || !route || others.length > 0) return;
      const { key, name, params } = route;
      navigation.dispatch(
        CommonActions.reset({
          index: 1,
          routes: [{ name: 'SettingsMain' }, { key, name, params }],
        }),
      );
    }, [navigation]),
  );
}
