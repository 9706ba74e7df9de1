import { useSyncExternalStore } from 'react';
import { Platform } from 'react-native';

import { onNewScreen } from './navigationRef';
import { rootScreens } from './rootScreens';
import { rootStack } from './rootStack';

const locations: Partial<Record<string, [string[], unknown]>> = rootScreens;

const isSheetOpen = (): boolean =>
  Platform.OS === 'ios' &&
  !!rootStack.routes()?.some(({ name }) => locations[name]?.[0].includes('rootSheet'));

/**
 * Whether a screen of the root stack is shown as a sheet, which only iPhones do. It is above everything else of the app, and
 * so are the screens that open after it.
 */
export const useIsSheetOpen = (): boolean => useSyncExternalStore(onNewScreen, isSheetOpen);
