import { CommonActions } from '@react-navigation/native';

import { isDoNotDisturb, onDoNotDisturbChange } from '@/components/hooks/useDoNotDisturb';
import { container } from './container';

export interface RootRoute {
  name: string;
  params?: object;
}

/** Closing one of these would answer for the user, or end what they are in the middle of. */
const AWAITING_ANSWER = [
  'SecuritySetup',
  'UniversalTransactionSigning',
  'WalletConnectSessionProposal',
  'WalletConnectTransactionRequest',
];

/** Lowest first. Nothing while the navigator is not ready. */
const routes = (): RootRoute[] | undefined =>
  container.isReady() ? container.getRootState()?.routes : undefined;

/** Calls the listener whenever the screens, or `isFree`, may have changed. Gives what ends that. */
function onChange(listener: () => void): () => void {
  const stops = [
    container.addListener('ready', listener),
    container.addListener('state', listener),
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
  isFree: (others = routes()): boolean =>
    !!others && !isDoNotDisturb() && !others.some(({ name }) => AWAITING_ANSWER.includes(name)),

  /** Screens that stay keep their state. */
  show(shown: RootRoute[]): void {
    const state = { ...container.getRootState(), routes: shown, index: shown.length - 1 };
    container.dispatch(CommonActions.reset(state as never));
  },
};
