import { createNavigationContainerRef, type NavigationAction } from '@react-navigation/native';

import type { RouteParamList } from '@/navigation/routes';
import { ignoreTouchesUntilRead } from '@/platform/input/ignoreFirstTouches';
import { EventHub } from '@/utils/EventHub';

/** For navigation outside of components. Use `onNavigation` instead of its listeners, which end with the app's window. */
export const navigationRef = createNavigationContainerRef<RouteParamList>();

const events = new EventHub<{ ready: undefined; state: undefined }>('Navigation');
// Only listeners that are added while there is no window are passed on to each new one
navigationRef.addListener('ready', () => events.emit('ready', undefined));
navigationRef.addListener('state', () => events.emit('state', undefined));

/**
 * Calls the listener when the app's first screen is there ("ready"), also in each later window, or after each navigation
 * ("state"). Returns a function that unsubscribes.
 */
export const onNavigation = (event: 'ready' | 'state', listener: () => void): (() => void) =>
  events.on(event, listener);

export const onNewScreen = (listener: () => void) => onNavigation('state', listener);

const windows = new WeakSet<object>();

/**
 * Android may close the app's window and open another one for the same JavaScript, or do both the other way round. So each
 * window is attached only once, however often it renders, and stays attached until there is a new one.
 */
export function attachNavigation(window: typeof navigationRef.current): void {
  if (!window || windows.has(window)) return;
  windows.add(window);
  navigationRef.current = window;
}

/** Opens or closes screens for a dApp, a link or a notification, and not because somebody has touched something. */
export function navigateUnasked(action: NavigationAction): void {
  ignoreTouchesUntilRead();
  navigationRef.dispatch(action);
}
