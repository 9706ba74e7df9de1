import { use } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useIsSignerMode } from '@/stores/remoteSignerStore';
import { useTheme } from '@/theme/useTheme';
import { TabBarHeight } from '@/components/ui/layout/TabBarHeight';

/**
 * The padding below the content of a page, so that neither the system's navigation bar nor, in a tab, the button of the
 * action menu covers it.
 */
export function useBottomPadding(): number {
  const { spacing } = useTheme().theme;
  const { bottom } = useSafeAreaInsets();
  const isInTab = use(TabBarHeight) !== undefined;
  const hasActionMenu = !useIsSignerMode();
  if (!isInTab) return bottom + spacing.md;
  return hasActionMenu ? spacing.xxl : spacing.md;
}
