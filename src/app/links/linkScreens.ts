import { CommonActions, StackActions } from '@react-navigation/native';

import { navigateUnasked } from '@/app/navigationRef';
import { rootStack } from '@/app/rootStack';
import type { LinkHost } from '@/services/deeplink/types';
import { isLocked, whenUnlocked } from '@/stores/auth/lockState';

/** A link's screen replaces one of these if it is on top. */
const REPLACEABLE = [
  'QRScanner',
  'KeyregConfirm',
  'AppCallConfirm',
  'AppInfoModal',
  'WalletConnectPairing',
  'WalletConnectError',
];
/** If one of these is already open in its stack, the screens above it are closed instead of opening it again. */
const SINGLE_INSTANCE = ['HomeMain', 'MessagesInbox'];

const rootScreens = () => rootStack.routes()?.map(({ name }) => name) ?? [];

/** Links and notifications must not open screens while the app is locked or the user must not be interrupted. */
export const canOpenScreen = (): boolean => !isLocked() && rootStack.canOpenScreen();

const waitForChange = () =>
  new Promise<void>((resolve) => {
    const stop = rootStack.onChange(() => {
      stop();
      resolve();
    });
  });

/** The navigation functions for the link router. */
export const linkScreens: Pick<LinkHost, 'whenReady' | 'open'> = {
  async whenReady() {
    while (!canOpenScreen()) {
      await new Promise<void>(whenUnlocked);
      if (!rootStack.canOpenScreen()) await waitForChange();
    }
    return rootScreens().includes('Main');
  },

  open({ tab, screen, params }) {
    if (tab || screen === 'Main') {
      const inTab = { screen, params, initial: false, pop: SINGLE_INSTANCE.includes(screen) };
      // Without `pop`, a second Main would be pushed on top of the root stack
      navigateUnasked(
        CommonActions.navigate('Main', tab && { screen: tab, params: inTab }, { pop: true }),
      );
      return;
    }
    const top = rootScreens().at(-1) ?? '';
    // A connection may fail, so what the user was scanning or reviewing stays open below it
    const isConnection = (name: string) => name.startsWith('WalletConnect');
    const replaces = REPLACEABLE.includes(top) && (!isConnection(screen) || isConnection(top));
    navigateUnasked(StackActions[replaces ? 'replace' : 'push'](screen, params));
  },
};
