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
const wallet = () => useWalletStore.getState();

beforeEach(() => {
  jest.spyOn(console, 'log').mockImplementation();
  jest.spyOn(IlumoService.prototype, 'getNames').mockResolvedValue(new Map());
});
afterEach(() => jest.restoreAllMocks());

test('shows "No Account" only after the wallet has been read', async () => {
  restartStores();
  await render(<AccountSelector compact />, { wrapper });
  expect(screen.getByText('Loading...')).toBeOnTheScreen();
  await act(() => createWatchWallet(0));
  expect(screen.getByText('No Account')).toBeOnTheScreen();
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
  mockBalances((address) => balanceOf(address, 1_500_000n));
  await wallet().loadAccountBalance(accounts[0]!.id);
  await wallet().updateAccountLabel(accounts[0]!.id, '');

  const { rerender } = await render(<AccountSelector showBalance />, { wrapper });
  const chip = { name: 'Account selector. Current account: Account 1' };
  expect(screen.getByRole('button', chip)).toBeOnTheScreen();
  expect(screen.getByText('1.500000 ZUN')).toBeOnTheScreen();

  await rerender(<AccountSelector showBalance balance="12" />);
  expect(screen.getByText('12 ZUN')).toBeOnTheScreen();

  await rerender(<AccountSelector showBalance compact />);
  expect(screen.queryByText(/ZUN/)).toBeNull();
});
