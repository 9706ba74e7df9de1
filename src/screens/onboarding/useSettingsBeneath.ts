import { CommonActions, useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback } from 'react';

/**
 * Another tab opens a screen of the settings as the only one of their stack. Going back from it leads to
 * the settings' menu all the same.
 */
export function useSettingsBeneath(): void {
  const navigation = useNavigation();
  useFocusEffect(
    useCallback(() => {
      const { routes = [], routeNames = [] } = navigation.getState() ?? {};
      const [only, ...others] = routes;
      const isInSettings = (routeNames as string[]).includes('SettingsMain');
      if (!isInSettings || !only || others.length > 0) return;
      const { key, name, params } = only;
      navigation.dispatch(
        CommonActions.reset({
          index: 1,
          routes: [{ name: 'SettingsMain' }, { key, name, params }],
        }),
      );
    }, [navigation]),
  );
}
