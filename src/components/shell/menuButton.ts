import { use } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { TabBarHeight } from '@/components/ui/layout/TabBarHeight';
import { useIsSignerMode } from '@/stores/remoteSignerStore';

export const MENU_BUTTON_SIZE = 60;

/** The distance of the action menu's button to the edge of the window: above the buttons of Android's navigation bar. */
export const useMenuButtonBottom = (offset = 20) => Math.max(offset, useSafeAreaInsets().bottom);

/** How much of a page in a tab the button of the action menu covers. */
export function useMenuButtonOverlap(): number {
  const top = useMenuButtonBottom() + MENU_BUTTON_SIZE;
  const tabBarHeight = use(TabBarHeight);
  const hasActionMenu = !useIsSignerMode();
  return hasActionMenu && tabBarHeight !== undefined ? Math.max(0, top - tabBarHeight) : 0;
}
