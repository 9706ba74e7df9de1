import { act, fireEvent, render, screen } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';

import { mockBalances, balanceOf, createWatchWallet } from '~/tests/support/walletFixture';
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

test('until the wallet is read nobody is told that it has no account', async () => {
  await render(<AccountSelector compact />, { wrapper });
  expect(screen.getByText('Loading...')).toBeOnTheScreen();
  await act(() => createWatchWallet(0));
  expect(screen.getByText('No Account')).toBeOnTheScreen();
});

test('without an account it still leads to the account list', async () => {
  await createWatchWallet(0);
  const onPress = jest.fn();
  await render(<AccountSelector compact onPress={onPress} />, { wrapper });
  await fireEvent.press(screen.getByText('No Account'));
  expect(onPress).toHaveBeenCalled();
});

test('it names the active account, and tells its balance where there is room', async () => {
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
