import { act, fireEvent, screen } from '@testing-library/react-native';
import { Alert, type AlertButton } from 'react-native';

import { person } from '~/devnet/people';
import { randomFrom } from '~/tests/support/randomFrom';
import { button, mockSendServices, open, pass, type } from '~/tests/support/sendScreen';
import type { ScanningForm } from '@/services/deeplink/types';
import { DeepLinkService } from '@/services/deeplink/DeepLinkService';
import { type NetworkId, NetworkId as Networks } from '@/services/network/networks';
import type { SendRouteParams, TransactionConfirmationRouteParams } from '@/navigation/routes';
import { useNetworkStore } from '@/stores/networkStore';
import { useWalletStore } from '@/stores/walletStore';

jest.mock('@gorhom/bottom-sheet', () => jest.requireActual('@gorhom/bottom-sheet/mock'));
mockSendServices();

const networks = Object.values(Networks);
const schemes: Record<string, string> = { 'zun-mainnet': 'zun', 'algorand-mainnet': 'algorand' };

/** Each code has its own recipient, amount and note, which tell where a value of the form comes from. */
function createCode(index: number, random: (limit: number) => number) {
  const networkId = networks[random(networks.length)]!;
  const recipient = person(`shop ${index}`).address;
  const note = random(2) > 0 ? `Invoice ${index}` : undefined;
  const units = random(2) > 0 ? 1_000_000 + index : undefined;
  const query = [
    units && `amount=${units}`,
    note && `${random(2) > 0 ? 'xnote' : 'note'}=${encodeURIComponent(note)}`,
  ].filter(Boolean);
  const uri = `${schemes[networkId]}://${recipient}?${query.join('&')}`;
  return { networkId, recipient, amount: units && String(units / 1_000_000), note, uri };
}

const field = (label: RegExp) => screen.getByLabelText(label);
const valueOf = (label: RegExp): string => field(label).props.value;
const recipientField = /^Recipient Address/;
const isBegun = () => [recipientField, /^Amount/, /^Note/].some((label) => valueOf(label) !== '');
const payer = () => field(/^Account selector/).props.accessibilityLabel as string;

/** To repeat a failure or to try others: `SEED=4 npx jest …` */
const seeds = process.env.SEED ? [Number(process.env.SEED)] : [1, 2, 3];

test.each(seeds)('a payment never mixes what different codes ask for (seed %i)', async (seed) => {
  const { upTo: random } = randomFrom(seed);
  const { accounts, navigation } = await open();
  const codes = new Map<string, ReturnType<typeof createCode>>();
  let dialog: AlertButton[] | undefined;
  jest.spyOn(Alert, 'alert').mockImplementation((title, message, buttons) => {
    log.push(`  ${title}: ${message}`);
    dialog = buttons;
  });
  const router = new DeepLinkService();
  router.initialize({
    whenReady: async () => true,
    open: ({ params }) => navigation.navigate('Send', params as SendRouteParams, { pop: true }),
    currentNetwork: () => useNetworkStore.getState().currentNetwork,
    switchNetwork: async (currentNetwork) => useNetworkStore.setState({ currentNetwork }),
    readWallet: async () => null,
    setActiveAccount: async () => {},
    isAssetName: () => true,
    isMessagingEnabled: () => false,
    pair: async () => {},
  });
  /** The networks that somebody has chosen in the form. */
  const chosen = new Set<NetworkId>();
  const log: string[] = [];

  const answerDialogs = async () => {
    await pass(1000);
    while (dialog) {
      const answer = dialog[random(dialog.length)]!;
      log.push(`  ${answer.text}`);
      dialog = undefined;
      if (answer.text === 'Keep Mine') chosen.add(sentNetwork());
      if (answer.text === 'Replace') chosen.clear();
      await act(async () => answer.onPress!());
      await pass(1000);
    }
  };
  const sentNetwork = () =>
    networks[/ALGO/.test(field(/^Amount/).props.accessibilityLabel) ? 1 : 0]!;
  const newCode = () => {
    const code = createCode(codes.size, random);
    codes.set(code.recipient, code);
    log.push(`  ${code.uri}`);
    return code.uri;
  };

  const actions: Record<string, () => unknown> = {
    openLink: () => void router.handleUrl(newCode()),
    async scanCode() {
      await fireEvent.press(field(/^Scan the recipient/));
      const form = navigation.getCurrentRoute()!.params as ScanningForm;
      void router.testDeepLink(newCode(), form);
    },
    scanAddress: () =>
      act(async () =>
        navigation.navigate('Send', { qrResult: person(`friend ${random(9)}`).address }),
      ),
    async payFriend() {
      chosen.clear();
      const recipient = person(`friend ${random(9)}`).address;
      await act(async () => navigation.navigate('Send', { recipient }));
      const { wallet } = useWalletStore.getState();
      expect(payer()).toContain(accounts.find(({ id }) => id === wallet!.activeAccountId)!.label);
      expect([valueOf(/^Amount/), valueOf(/^Note/)]).toEqual(['', '']);
    },
    typeRecipient: () => type('Recipient Address or Name', person(`friend ${random(9)}`).address),
    typeAmount: () => fireEvent.changeText(field(/^Amount/), `${2 + random(3)}`),
    typeNote: () => fireEvent.changeText(field(/^Note/), `Mine ${random(9)}`),
    async chooseCoin() {
      const coins = screen.queryAllByRole('radio');
      if (coins.length === 0) return;
      await fireEvent.press(coins[random(coins.length)]!);
      chosen.add(sentNetwork());
    },
    async openChat() {
      const [wasBegun, last] = [isBegun(), payer()];
      const activeAccountId = accounts[random(2)]!.id;
      await act(async () =>
        useWalletStore.setState(({ wallet }) => ({ wallet: { ...wallet!, activeAccountId } })),
      );
      if (wasBegun) expect(payer()).toBe(last);
    },
    async send() {
      if (valueOf(recipientField) === '') await actions.typeRecipient!();
      if (valueOf(/^Amount/) === '') await actions.typeAmount!();
      await pass(600);
      const shown = payer();
      await fireEvent.press(button());
      await pass(100);
      const route = navigation.getCurrentRoute()!;
      expect(route.name).toBe('TransactionConfirmation');
      const payment = route.params as TransactionConfirmationRouteParams;
      const { recipient, amount, note = '', networkId, notice, fromAccount } = payment;
      const code = codes.get(recipient);
      log.push(`  ${amount} ${networkId} ${note} ${notice}`);
      expect(['2', '3', '4', code?.amount]).toContain(amount);
      if (note !== code?.note) expect(note).toMatch(/^$|^Mine/);
      expect(shown).toContain(fromAccount.label);
      if (code) {
        const isOther = networkId !== code.networkId;
        expect(notice !== undefined).toBe(isOther);
        if (isOther) expect([...chosen]).toContain(networkId);
      }
      await act(async () => navigation.goBack());
    },
  };

  const names = Object.keys(actions);
  try {
    for (let i = 0; i < 60; i++) {
      const name = names[random(names.length)]!;
      log.push(name);
      await actions[name]!();
      await answerDialogs();
      // The scanner stays open if a question was answered with "Cancel"
      if (navigation.getCurrentRoute()!.name !== 'Send') await act(async () => navigation.goBack());
    }
  } catch (error) {
    process.stderr.write(log.join('\n'));
    throw error;
  }
});
