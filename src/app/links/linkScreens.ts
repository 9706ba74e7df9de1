import { CommonActions, StackActions } from '@react-navigation/native';

import { container } from '@/app/container';
import { rootStack } from '@/app/rootStack';
import type { LinkHost } from '@/services/deeplink/types';
import { isLocked, whenUnlocked } from '@/stores/auth/lockState';

/** These give their place to a link's screen: a new one, so that no request changes under a finger. */
const GIVING_WAY = [
  'QRScanner',
  'KeyregConfirm',
  'AppCallConfirm',
  'AppInfoModal',
  'WalletConnectError',
];
/** A stack has each of these once: what lies above it is closed. */
const RETURNED_TO = ['HomeMain', 'Send', 'MessagesInbox'];

const rootScreens = () => rootStack.routes()?.map(({ name }) => name) ?? [];

/** What comes from outside waits behind the lock, and until the person has finished what they are at. */
export const mayEnter = (): boolean => !isLocked() && rootStack.isFree();

const nextChange = () =>
  new Promise<void>((resolve) => {
    const stop = rootStack.onChange(() => {
      stop();
      resolve();
    });
  });

/** The router's way to the navigator. */
export const linkScreens: Pick<LinkHost, 'whenReady' | 'open'> = {
  async whenReady() {
    while (!mayEnter()) {
      await new Promise<void>(whenUnlocked);
      if (!rootStack.isFree()) await nextChange();
    }
    return rootScreens().includes('Main');
  },

  open({ tab, screen, params }) {
    if (tab || screen === 'Main') {
      const inTab = { screen, params, initial: false, pop: RETURNED_TO.includes(screen) };
      // Without `pop` there would be a second Main above the root stack's screens
      container.dispatch(
        CommonActions.navigate('Main', tab && { screen: tab, params: inTab }, { pop: true }),
      );
      return;
    }
    const top = rootScreens().at(-1) ?? '';
    // The scanner stays beneath an error, for another try
    const staysOpen = top === 'QRScanner' && screen === 'WalletConnectError';
    const replaces = GIVING_WAY.includes(top) && !staysOpen;
    container.dispatch(StackActions[replaces ? 'replace' : 'push'](screen, params));
  },
};
