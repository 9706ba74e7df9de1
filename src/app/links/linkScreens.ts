import { CommonActions, StackActions } from '@react-navigation/native';

import { container } from '@/app/container';
import { rootStackOf } from '@/app/dApps/rootStack';
import { openFlows } from '@/services/authorisation/openFlows';
import type { LinkHost } from '@/services/deeplink/types';
import { whenUnlocked } from '@/stores/auth/lockState';

/** These give their place to a link's screen: a new one, so that no request changes under a finger. */
const GIVING_WAY = [
  'QRScanner',
  'KeyregConfirm',
  'AppCallConfirm',
  'AppInfoModal',
  'WalletConnectError',
];
/** Closing one of these would refuse a request that the user has not answered. */
const AWAITING_ANSWER = ['WalletConnectTransactionRequest', 'UniversalTransactionSigning'];
/** A stack has each of these once: what lies above it is closed. */
const RETURNED_TO = ['HomeMain', 'Send', 'MessagesInbox'];

const rootScreens = (): string[] => container.getRootState()?.routes.map(({ name }) => name) ?? [];

/** Closing a proposal would leave its dApp without an answer: whatever it does, they lie on top afterwards. */
function keepingProposals(dispatch: () => void): void {
  const stack = rootStackOf(container);
  const proposals = stack.routes()?.filter(({ name }) => name === 'WalletConnectSessionProposal');
  dispatch();
  const routes = stack.routes();
  if (!routes || !proposals?.length) return;
  stack.show([...routes.filter((route) => !proposals.includes(route)), ...proposals]);
}

const untilReady = () =>
  new Promise<void>((resolve) => {
    if (container.isReady()) return resolve();
    const stop = container.addListener('ready', () => {
      stop();
      resolve();
    });
  });

/** The router's way to the navigator. */
export const linkScreens: Pick<LinkHost, 'whenReady' | 'isSigning' | 'open'> = {
  async whenReady() {
    await untilReady();
    await new Promise<void>(whenUnlocked);
    const screens = rootScreens();
    return screens.includes('Main') && !screens.includes('SecuritySetup');
  },

  isSigning: () =>
    openFlows.size > 0 || rootScreens().some((name) => AWAITING_ANSWER.includes(name)),

  open({ tab, screen, params }) {
    if (tab || screen === 'Main') {
      const inTab = { screen, params, initial: false, pop: RETURNED_TO.includes(screen) };
      // Without `pop` there would be a second Main above the root stack's screens
      keepingProposals(() =>
        container.dispatch(
          CommonActions.navigate('Main', tab && { screen: tab, params: inTab }, { pop: true }),
        ),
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
