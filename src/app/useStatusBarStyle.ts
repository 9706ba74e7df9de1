import { useHasDarkTop } from '@/components/shell/DarkTop';
import { useIsLocked } from '@/stores/auth/lockState';
import { useThemeColors } from '@/theme/useTheme';
import { useIsSheetOpen } from './rootSheets';

/** The colour of the clock and the other symbols at the top of the phone. */
export function useStatusBarStyle(): 'light' | 'dark' {
  const isThemeDark = useThemeColors().statusBar === 'light-content';
  const isLocked = useIsLocked();
  const hasDarkTop = useHasDarkTop();
  const isSheetOpen = useIsSheetOpen(); // iPhones show black above it
  return isThemeDark || (!isLocked && (hasDarkTop || isSheetOpen)) ? 'light' : 'dark';
}
