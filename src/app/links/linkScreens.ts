import { CommonActions, StackActions } from '@react-navigation/native';

import { navigationRef } from '@/app/navigationRef';
import { rootStack } from '@/app/rootStack';
import type { LinkHost } from '@/services/deeplink/types';
import { isLocked, whenUnlocked } from '@/stores/auth/lockState';

/** These give their place to a link's screen: a new one, so that no request changes under a finger. */
const REPLACEABLE = [
  'QRScanner',
  'KeyregConfirm',
  'AppCallConfirm',
  'AppInfoModal',
  'WalletConnectError',
];
/** A stack has each of these once: what lies above it is closed. */
const SINGLE_INSTANCE = ['HomeMain', 'Send', 'MessagesInbox'];

const rootScreens = () => rootStack.routes()?.map(({ name }) => name) ?? [];

/** What comes from outside waits behind the lock, and until the person has finished what they are at. */
export const canOpenScreen = (): boolean => !isLocked() && rootStack.canOpenScreen();

const waitForChange = () =>
  new Promise<void>((resolve) => {
    const stop = rootStack.onChange(() => {
      stop();
      resolve();
    });
  });

/** The router's way to the navigator. */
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
      // Without `pop` there would be a second Main above the root stack's screens
      navigationRef.dispatch(
        CommonActions.navigate('Main', tab && { screen: tab, params: inTab }, { pop: true }),
      );
      return;
    }
    const top = rootScreens().at(-1) ?? '';
    // The scanner stays beneath an error, for another try
    const staysOpen = top === 'QRScanner' && screen === 'WalletConnectError';
    const replaces = REPLACEABLE.includes(top) && !staysOpen;
    navigationRef.dispatch(StackActions[replaces ? 'replace' : 'push'](screen, params));
  },
};
