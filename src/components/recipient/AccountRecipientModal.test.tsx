import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';

import { person } from '~/devnet/people';
import { createWatchWallet } from '~/tests/support/walletFixture';
import type { Friend } from '@/services/friends/friend';
import type { AccountRecord } from '@/services/model/types';
import { IlumoService } from '@/services/network/names/ilumo';
import { useFriendsStore } from '@/stores/friendsStore';
import { newAccountState } from '@/stores/wallet/accountState';
import { useWalletStore } from '@/stores/walletStore';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import { AccountRecipientModal } from './AccountRecipientModal';

jest.mock('@gorhom/bottom-sheet', () => jest.requireActual('@gorhom/bottom-sheet/mock'));

const phone = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 47, left: 0, right: 0, bottom: 34 },
};

async function open(accountCount: number) {
  for (const level of ['log', 'warn'] as const) jest.spyOn(console, level).mockImplementation();
  const { accounts } = await createWatchWallet(accountCount);
  const { wallet } = useWalletStore.getState();
  // The last account has no label
  const named = accounts.map((account, index) =>
    index === accounts.length - 1 ? { ...account, label: undefined } : account,
  );
  useWalletStore.setState({ wallet: { ...wallet!, accounts: named } });
  const calls: unknown[][] = [];
  await render(
    <ThemeContext.Provider value={defaultThemeContext}>
      <SafeAreaProvider initialMetrics={phone}>
        <AccountRecipientModal
          isVisible
          onClose={() => calls.push(['close'])}
          onAccountSelect={(...pick) => calls.push(['select', ...pick])}
        />
      </SafeAreaProvider>
    </ThemeContext.Provider>,
  );
  return { accounts, calls };
}

const search = (text: string) =>
  fireEvent.changeText(screen.getByPlaceholderText('Search...'), text);
const rows = () => screen.queryAllByRole('button', { name: /^Account/ });

test('lists all accounts except the active one, and calls `onAccountSelect` before `onClose`', async () => {
  const { accounts, calls } = await open(3);
  expect(rows()).toHaveLength(2);
  await search('COUNT 2');
  expect(rows()).toHaveLength(1);
  await search(accounts[2]!.address.slice(10, 30).toLowerCase());
  await fireEvent.press(rows()[0]!);
  expect(calls).toEqual([['select', accounts[2]!.address, undefined], ['close']]);
});

test('has different texts for no other accounts and for no search results', async () => {
  await open(1);
  expect(screen.getByText('No other accounts')).toBeOnTheScreen();
  await search(' ');
  expect(screen.getByText('No accounts found')).toBeOnTheScreen();
});

test('marks an account that another key controls on one network', async () => {
  const { accounts } = await open(2);
  const [active, other] = accounts.map((account) => ({ ...account, type: 'standard' }));
  const state = { ...newAccountState, control: { 'algorand-mainnet': 'lost' } as const };
  await act(async () =>
    useWalletStore.setState(({ wallet }) => ({
      wallet: { ...wallet!, accounts: [active, other] as AccountRecord[] },
      accountStates: { [other!.id]: state },
    })),
  );
  expect(screen.getByText('No Key on Algorand')).toBeOnTheScreen();
});

test('marks friends whose name belongs to another address', async () => {
  const [bob, carol] = [person('bob').address, person('carol').address];
  const friends = [
    { id: '1', ilumoName: 'bob.zun', address: bob },
    { id: '2', ilumoName: 'Bob', address: carol },
  ] as Friend[];
  useFriendsStore.setState({ friends, isInitialized: true });
  jest.spyOn(IlumoService.prototype, 'getName').mockResolvedValue(null);
  jest
    .spyOn(IlumoService.prototype, 'findAddress')
    .mockResolvedValue({ name: 'bob.zun', address: bob });
  const { calls } = await open(1);
  await fireEvent.press(screen.getByText('Friends'));
  const warning = await screen.findByText('Not the name of this address');
  await fireEvent.press(warning);
  expect(calls).toEqual([['select', carol, 'Bob', true], ['close']]);
});
