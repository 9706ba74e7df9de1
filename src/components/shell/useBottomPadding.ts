import { use } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useIsSignerMode } from '@/stores/remoteSignerStore';
import { useTheme } from '@/theme/useTheme';
import { TabBarHeight } from '@/components/ui/layout/TabBarHeight';

/**
 * Room at the end of a page that scrolls, so that its last button can be reached: beside the system's bar
 * or, in a tab, beside the action menu's button.
 */
export function useBottomPadding(): number {
  const { spacing } = useTheme().theme;
  const { bottom } = useSafeAreaInsets();
  const isInTab = use(TabBarHeight) !== undefined;
  const hasActionMenu = !useIsSignerMode();
  if (!isInTab) return bottom + spacing.md;
  return hasActionMenu ? spacing.xxl : spacing.md;
}
