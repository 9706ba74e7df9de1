import { CommonActions } from '@react-navigation/native';

import { isDoNotDisturb, onDoNotDisturbChange } from '@/components/hooks/useDoNotDisturb';
import { navigationRef } from './navigationRef';

export interface RootRoute {
  name: string;
  params?: object;
}

/** Closing one of these would answer for the user, or end what they are in the middle of. */
const NOT_INTERRUPTIBLE = [
  'SecuritySetup',
  'UniversalTransactionSigning',
  'WalletConnectSessionProposal',
  'WalletConnectTransactionRequest',
];

/** Lowest first. Nothing while the navigator is not ready. */
const routes = (): RootRoute[] | undefined =>
  navigationRef.isReady() ? navigationRef.getRootState()?.routes : undefined;

/** Calls the listener whenever the screens, or `isFree`, may have changed. Gives what ends that. */
function onChange(listener: () => void): () => void {
  const stops = [
    navigationRef.addListener('ready', listener),
    navigationRef.addListener('state', listener),
    onDoNotDisturbChange(listener),
  ];
  return () => stops.forEach((stop) => stop());
}

/**
 * The root stack, for what comes from outside: a dApp's wish, a link, a tap on a notification. They open one
 * after the other, and none while the person is in the middle of something.
 */
export const rootStack = {
  routes,
  onChange,

  /** Whether something new may open now, above these. */
  canOpenScreen: (others = routes()): boolean =>
    !!others && !isDoNotDisturb() && !others.some(({ name }) => NOT_INTERRUPTIBLE.includes(name)),

  /** Screens that stay keep their state. */
  show(newRoutes: RootRoute[]): void {
    const state = {
      ...navigationRef.getRootState(),
      routes: newRoutes,
      index: newRoutes.length - 1,
    };
    navigationRef.dispatch(CommonActions.reset(state as never));
  },
};
