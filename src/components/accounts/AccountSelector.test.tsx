/*
 * Renders the account chip against the real wallet store, filled by the fixture with watch
 * accounts, and checks the texts it shows. Changes to the store after rendering are wrapped in
 * `act`, so that the chip has rendered again before the next expectation.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';

import {
  mockBalances,
  balanceOf,
  createWatchWallet,
  restartStores,
} from '~/tests/support/walletFixture';
import { IlumoService } from '@/services/network/names/ilumo';
import { useWalletStore } from '@/stores/walletStore';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import { AccountSelector } from './AccountSelector';

const wrapper = ({ children }: PropsWithChildren) => (
  <ThemeContext.Provider value={defaultThemeContext}>{children}</ThemeContext.Provider>
);
/**
 * Reads the store anew on each call, so the tests don't work with an outdated state.
 */
const wallet = () => useWalletStore.getState();

beforeEach(() => {
  jest.spyOn(console, 'log').mockImplementation();
  // An empty map means that no names come from the network, so the labels set by the tests decide
  // what is shown.
  jest.spyOn(IlumoService.prototype, 'getNames').mockResolvedValue(new Map());
});
afterEach(() => jest.restoreAllMocks());

test('shows "No Account" only after the wallet has been read', async () => {
  // Puts the stores back to the state before the wallet is read, which an earlier test may have
  // left behind.
  restartStores();
  await render(<AccountSelector compact />, { wrapper });
  expect(screen.getByText('Loading...')).toBeOnTheScreen();
  await act(() => createWatchWallet(0));
  expect(screen.getByText('No Account')).toBeOnTheScreen();
});

test('the beginning of the address at the end of a name is a text of its own, so that it stays when the name is cut', async () => {
  const { accounts } = await createWatchWallet(1);
  const { id, address } = accounts[0]!;
  const addition = `(${address.slice(0, 4)})`;
  await wallet().updateAccountLabel(id, `Savings for a house by the sea ${addition}`);
  await render(<AccountSelector />, { wrapper });
  expect(screen.getByText('Savings for a house by the sea')).toBeOnTheScreen();
  expect(screen.getByText(addition)).toBeOnTheScreen();

  // "(old)" is not the beginning of the address, so the label has to stay in one piece.
  await act(() => wallet().updateAccountLabel(id, 'Savings (old)'));
  expect(screen.getByText('Savings (old)')).toBeOnTheScreen();
});

test('can also be pressed without an account', async () => {
  await createWatchWallet(0);
  const onPress = jest.fn();
  await render(<AccountSelector compact onPress={onPress} />, { wrapper });
  await fireEvent.press(screen.getByText('No Account'));
  expect(onPress).toHaveBeenCalled();
});

test('shows the active account, and its balance unless it is compact', async () => {
  const { accounts } = await createWatchWallet(1);
  // The balance must be in place before `loadAccountBalance` asks for it.
  mockBalances((address) => balanceOf(address, 1_500_000n));
  await wallet().loadAccountBalance(accounts[0]!.id);
  // An empty label makes the chip fall back to "Account 1".
  await wallet().updateAccountLabel(accounts[0]!.id, '');

  const { rerender } = await render(<AccountSelector showBalance />, { wrapper });
  const chip = { name: 'Account selector. Current account: Account 1' };
  expect(screen.getByRole('button', chip)).toBeOnTheScreen();
  expect(screen.getByText('1.500000 ZUN')).toBeOnTheScreen();

  // A string is shown as it is, whereas the bigint 1_500_000n above came out as 1.500000.
  await rerender(<AccountSelector showBalance balance="12" />);
  expect(screen.getByText('12 ZUN')).toBeOnTheScreen();

  await rerender(<AccountSelector showBalance compact />);
  expect(screen.queryByText(/ZUN/)).toBeNull();
});
