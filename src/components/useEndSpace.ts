import { BottomTabBarHeightContext } from '@react-navigation/bottom-tabs';
import { use } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTheme } from '../theme/useTheme';

/**
 * Room at the end of a page that scrolls, so that its last button can be reached: beside the system's bar
 * or, in a tab, beside the action menu's button.
 */
export function useEndSpace(): number {
  const { spacing } = useTheme().theme;
  const { bottom } = useSafeAreaInsets();
  const isInTab = use(BottomTabBarHeightContext) !== undefined;
  return isInTab ? spacing.xxl : bottom + spacing.md;
}
