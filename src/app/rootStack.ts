import { CommonActions } from '@react-navigation/native';

import { isDoNotDisturb, onDoNotDisturbChange } from '@/components/hooks/useDoNotDisturb';
import { navigateUnasked, navigationRef, onNavigation } from './navigationRef';

export interface RootRoute {
  name: string;
  params?: object;
}

/** Nothing may open above these screens: they wait for a decision of the user, or contain unfinished work. */
const NOT_INTERRUPTIBLE = [
  'SecuritySetup',
  'UniversalTransactionSigning',
  'WalletConnectSessionProposal',
  'WalletConnectTransactionRequest',
];

/** From bottom to top. Undefined until the navigator is ready. */
const routes = (): RootRoute[] | undefined =>
  navigationRef.isReady() ? navigationRef.getRootState()?.routes : undefined;

/** Calls the listener whenever the screens, or `isFree`, may have changed. Gives what ends that. */
function onChange(listener: () => void): () => void {
  const stops = [
    onNavigation('ready', listener),
    onNavigation('state', listener),
    onDoNotDisturbChange(listener),
  ];
  return () => stops.forEach((stop) => stop());
}

/**
 * For screens that are not opened by the user in the app, but by requests of dApps, links and notifications. They open
 * one after another, and only while the user may be interrupted.
 */
export const rootStack = {
  routes,
  onChange,

  /** Whether a screen may open now, above the given ones. */
  canOpenScreen: (others = routes()): boolean =>
    !!others && !isDoNotDisturb() && !others.some(({ name }) => NOT_INTERRUPTIBLE.includes(name)),

  /** Replaces the screens of the stack. Existing ones that are passed again keep their state. */
  show(newRoutes: RootRoute[]): void {
    const state = {
      ...navigationRef.getRootState(),
      routes: newRoutes,
      index: newRoutes.length - 1,
    };
    navigateUnasked(CommonActions.reset(state as never));
  },
};
