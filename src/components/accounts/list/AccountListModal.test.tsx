import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Profiler, type PropsWithChildren } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';

import {
  mockBalances,
  balanceOf,
  createWatchWallet,
  deferred,
} from '~/tests/support/walletFixture';
import { clipboard } from '@/platform/adapters';
import { showDialog } from '@/platform/dialogs/dialogs';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { IlumoService } from '@/services/network/names/ilumo';
import type { AccountBalance } from '@/services/network/types';
import { singleNetworkBalances } from '@/stores/wallet/balances/balanceCaches';
import { useAccounts, useWalletStore } from '@/stores/walletStore';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import { AccountListItem } from './AccountListItem';
import { AccountListModal, type AccountListModalProps } from './AccountListModal';

// The real sheet uses worklets, which don't run in Jest
jest.mock('@gorhom/bottom-sheet', () => jest.requireActual('@gorhom/bottom-sheet/mock'));
jest.mock('@/platform/dialogs/dialogs', () => ({ showDialog: jest.fn() }));

const wallet = () => useWalletStore.getState();

const phone = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 47, left: 0, right: 0, bottom: 34 },
};
const wrapper = ({ children }: PropsWithChildren) => (
  <ThemeContext.Provider value={defaultThemeContext}>
    <SafeAreaProvider initialMetrics={phone}>{children}</SafeAreaProvider>
  </ThemeContext.Provider>
);

beforeEach(() => {
  for (const level of ['log', 'warn', 'error'] as const) {
    jest.spyOn(console, level).mockImplementation();
  }
  jest.spyOn(IlumoService.prototype, 'getNames').mockResolvedValue(new Map());
  jest.spyOn(singleNetworkBalances, 'put').mockImplementation();
  jest.mocked(showDialog).mockReset();
});
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

test('if the coins of one of 50 accounts change, only its row renders again', async () => {
  const { accounts } = await createWatchWallet(50);
  const [first] = accounts;
  let coins = 1n;
  mockBalances((address) => balanceOf(address, address === first!.address ? coins : 7n));
  await wallet().refreshAllBalances();

  const rendered: string[] = [];
  const record = (id: string) => void rendered.push(id);
  const Accounts = () =>
    useAccounts().map((account) => (
      <Profiler key={account.id} id={account.id} onRender={record}>
        <AccountListItem account={account} isActive={false} onSelect={record} />
      </Profiler>
    ));
  await render(<Accounts />, { wrapper });
  // Each row looks up who signs for its account, and then renders once more
  await waitFor(() => {
    for (const { id } of accounts) expect(wallet().accountStates[id]!.control).not.toEqual({});
  });

  rendered.length = 0;
  coins = 2n;
  await act(() => wallet().refreshAllBalances());

  expect(screen.getByText('0.000002 ZUN')).toBeOnTheScreen();
  expect(rendered).toEqual([first!.id]);
});

describe('the account list', () => {
  async function open(accountCount: number, props: Partial<AccountListModalProps> = {}) {
    const getBalance = mockBalances((address) => balanceOf(address, 1_500_000n));
    const { accounts } = await createWatchWallet(accountCount);
    const onClose = jest.fn();
    await render(<AccountListModal isVisible onClose={onClose} {...props} />, { wrapper });
    return { accounts, onClose, getBalance };
  }
  const press = (name: string | RegExp) => fireEvent.press(screen.getByRole('button', { name }));
  const rows = () => screen.queryAllByRole('button', { name: /^Copy address/ }).length;

  test('pressing an account makes it active, and closes the sheet before all screens render with it', async () => {
    const steps: string[] = [];
    const record = (step: string) => steps.push(`${step}: ${wallet().wallet!.activeAccountId}`);
    const { accounts } = await open(3, {
      onClose: () => record('closes'),
      onAccountSelect: (accountId) => record(`selected ${accountId}`),
    });
    const [first, second] = accounts.map(({ id }) => id);
    await press(/^Account 2,/);
    await waitFor(() =>
      expect(steps).toEqual([`closes: ${first}`, `selected ${second}: ${second}`]),
    );
  });

  test('whoever touches a wrong account and at once the right one gets the right one', async () => {
    const onAccountSelect = jest.fn();
    const { accounts } = await open(2, { onAccountSelect });
    await act(async () => {
      void press(/^Account 2,/);
      void press(/^Account 1,/);
    });
    await waitFor(() => expect(onAccountSelect).toHaveBeenCalledTimes(2));
    expect(onAccountSelect).toHaveBeenLastCalledWith(accounts[0]!.id);
    expect(wallet().wallet!.activeAccountId).toBe(accounts[0]!.id);
  });

  test('stays open and shows an error when the active account cannot be changed', async () => {
    const { onClose } = await open(2);
    jest
      .spyOn(MultiAccountWalletService, 'setActiveAccount')
      .mockRejectedValue(new Error('Disk full'));
    await press(/^Account 2,/);
    await waitFor(() =>
      expect(showDialog).toHaveBeenCalledWith('Error', 'Failed to switch account'),
    );
    expect(onClose).not.toHaveBeenCalled();
  });

  test('more than five accounts can be searched by name and address', async () => {
    const { accounts } = await open(6);
    const field = screen.getByPlaceholderText('Search accounts...');
    await fireEvent.changeText(field, 'COUNT 4');
    expect(rows()).toBe(1);
    await fireEvent.changeText(field, accounts[2]!.address.slice(10, 30).toLowerCase());
    expect(rows()).toBe(1);
    await fireEvent.changeText(field, '  ');
    expect(rows()).toBe(6);
    await fireEvent.changeText(field, 'nobody');
    expect(screen.getByText('No accounts found')).toBeOnTheScreen();
  });

  test('five accounts have no search field, and with `hideBalances` no balance is loaded', async () => {
    const { getBalance } = await open(5, { hideBalances: true });
    expect(screen.queryByPlaceholderText('Search accounts...')).toBeNull();
    expect(screen.queryByText(/ZUN|Loading/)).toBeNull();
    expect(getBalance).not.toHaveBeenCalled();
  });

  test('an old balance is only called old if no new one is loaded soon', async () => {
    jest.useFakeTimers();
    mockBalances((address) => balanceOf(address, 1_000_000n));
    await createWatchWallet(1);
    await wallet().refreshAllBalances();
    const later = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
    await later(60_000);

    const loaded = deferred<AccountBalance>();
    mockBalances(() => loaded.promise);
    await render(<AccountListModal isVisible onClose={() => {}} />, { wrapper });
    await later(1000);
    expect(screen.getByText('1 ZUN')).toBeOnTheScreen();
    await later(5000);
    expect(screen.getByText('was 1 ZUN')).toBeOnTheScreen();
    await act(async () => loaded.resolve(balanceOf('A', 2_000_000n)));
    expect(await screen.findByText('2 ZUN')).toBeOnTheScreen();
  });

  test('an account without a key on this phone can be deleted after one confirmation', async () => {
    const { accounts } = await open(2);
    // A busy phone handles both taps of a double tap before it renders again
    await act(async () => {
      void press('Delete Account 2');
      void press('Delete Account 2');
    });
    const name = `Account 2 (${formatAddress(accounts[1]!.address)})`;
    const question = ['Delete Account', `Are you sure you want to delete "${name}"?`];
    await waitFor(() =>
      expect(showDialog).toHaveBeenLastCalledWith(...question, expect.any(Array)),
    );
    expect(showDialog).toHaveBeenCalledTimes(1);
    const [, , buttons] = jest.mocked(showDialog).mock.lastCall!;
    await act(async () => buttons!.find(({ text }) => text === 'Delete')!.onPress!());
    expect(await screen.findAllByRole('button', { name: /^Copy address/ })).toHaveLength(1);
    expect(showDialog).toHaveBeenLastCalledWith('Success', 'Account deleted successfully');
  });

  test('an account with a key on this phone cannot be deleted here, even if it is rekeyed', async () => {
    const { accounts } = await open(2);
    const [first, second] = accounts;
    const key = { type: 'standard', mnemonic: '', hasBackup: true } as const;
    await act(() =>
      useWalletStore.setState({
        wallet: {
          ...wallet().wallet!,
          accounts: [
            { ...first!, ...key },
            {
              ...second!,
              type: 'rekeyed',
              authAddress: first!.address,
              originalOwner: true,
              canSign: true,
              ownKind: key,
            },
          ],
        },
      }),
    );
    expect(rows()).toBe(2);
    expect(screen.queryByRole('button', { name: /^Delete/ })).toBeNull();
  });

  test.each([
    [true, 'Copied', 'Address copied to clipboard'],
    [false, 'Error', 'Failed to copy address'],
  ])('copying an address (possible: %s) shows "%s"', async (isPossible, title, message) => {
    const { accounts } = await open(1);
    const copy = jest.spyOn(clipboard, 'setString');
    if (isPossible) copy.mockResolvedValue();
    else copy.mockRejectedValue(new Error('Not allowed'));
    await press('Copy address of Account 1');
    expect(copy).toHaveBeenCalledWith(accounts[0]!.address);
    expect(showDialog).toHaveBeenCalledWith(title, message);
  });
});
