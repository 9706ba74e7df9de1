import { CommonActions, useFocusEffect, useNavigation, useRoute } from '@react-navigation/native';
import { useCallback } from 'react';

/**
 * Another tab opens a screen of the settings as the only one of their stack. Going back from it leads to
 * the settings' menu all the same.
 */
export function useSettingsBeneath(): void {
  const navigation = useNavigation();
  const { name, params } = useRoute();
  useFocusEffect(
    useCallback(() => {
      const state = navigation.getState();
      if (state?.routes.length !== 1 || !state.routeNames.includes('SettingsMain' as never)) return;
      navigation.dispatch(
        CommonActions.reset({ index: 1, routes: [{ name: 'SettingsMain' }, { name, params }] }),
      );
    }, [navigation, name, params]),
  );
}
