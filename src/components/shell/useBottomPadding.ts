import { use } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTheme } from '@/theme/useTheme';
import { TabBarHeight } from '@/components/ui/layout/TabBarHeight';
import { useMenuButtonOverlap } from './menuButton';

/**
 * The padding below the content of a page, so that neither the system's navigation bar nor, in a tab, the button of the
 * action menu covers it.
 */
export function useBottomPadding(): number {
  const { spacing } = useTheme().theme;
  const { bottom } = useSafeAreaInsets();
  const overlap = useMenuButtonOverlap();
  const isInTab = use(TabBarHeight) !== undefined;
  return spacing.md + (isInTab ? overlap : bottom);
}
