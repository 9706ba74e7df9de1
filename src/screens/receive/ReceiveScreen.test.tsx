import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { AppState, type AppStateStatus } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';

import {
  mockBalances,
  balanceOf,
  deferred,
  createWatchWallet,
} from '~/tests/support/walletFixture';
import { clipboard } from '@/platform/adapters';
import { showDialog } from '@/platform/dialogs/dialogs';
import { share } from '@/platform/sharing/share';
import { MultiNetworkBalanceService } from '@/services/network/balances/multiNetworkBalance';
import { IlumoService } from '@/services/network/names/ilumo';
import type { AccountBalance } from '@/services/network/types';
import { useNetworkStore } from '@/stores/networkStore';
import { useWalletStore } from '@/stores/walletStore';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import type { RouteParamList } from '@/navigation/routes';
import { ReceiveScreen } from './ReceiveScreen';

jest.mock('@gorhom/bottom-sheet', () => jest.requireActual('@gorhom/bottom-sheet/mock'));
jest.mock('@/platform/dialogs/dialogs', () => ({ showDialog: jest.fn() }));
jest.mock('@/platform/sharing/share', () => ({ share: jest.fn() }));

const Stack = createNativeStackNavigator<RouteParamList>();
const phone = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 47, left: 0, right: 0, bottom: 34 },
};

let onAppState: ((state: AppStateStatus) => void)[] = [];

afterEach(() => jest.restoreAllMocks());

async function open() {
  onAppState = [];
  jest.spyOn(AppState, 'addEventListener').mockImplementation((_, listener) => {
    onAppState.push(listener as (state: AppStateStatus) => void);
    return { remove: () => (onAppState = onAppState.filter((other) => other !== listener)) };
  });
  for (const level of ['log', 'warn', 'error'] as const) {
    jest.spyOn(console, level).mockImplementation();
  }
  jest.spyOn(IlumoService.prototype, 'getNames').mockResolvedValue(new Map());
  const { accounts } = await createWatchWallet(2);
  await render(
    <ThemeContext.Provider value={defaultThemeContext}>
      <SafeAreaProvider initialMetrics={phone}>
        <NavigationContainer>
          <Stack.Navigator screenOptions={{ headerShown: false }}>
            <Stack.Screen name="Receive" component={ReceiveScreen} />
          </Stack.Navigator>
        </NavigationContainer>
      </SafeAreaProvider>
    </ThemeContext.Provider>,
  );
  return accounts;
}

/** Simulates leaving the app and returning after so many seconds. */
async function returnAfter(seconds: number) {
  const now = Date.now() + seconds * 1_000;
  jest.spyOn(Date, 'now').mockImplementation(() => now);
  for (const state of ['background', 'active'] as const) {
    AppState.currentState = state;
    await act(() => onAppState.forEach((listener) => listener(state)));
  }
}

test('the address is shown while the balance is loading or has failed, and changes with the active account', async () => {
  const balance = deferred<AccountBalance>();
  const failure = () => Promise.reject(new Error('No network'));
  let active: string | undefined; // the balances of other accounts are loaded in the background
  mockBalances((address) => (address === (active ??= address) ? balance.promise : failure()));
  const [first, second] = await open();
  expect(screen.getByText('Loading wallet...')).toBeOnTheScreen();
  expect(screen.getByText(first!.address)).toBeOnTheScreen();
  expect(screen.getByRole('img', { name: 'QR code of your address' })).toBeOnTheScreen();

  await act(async () => balance.resolve(balanceOf(first!.address, 1_234_567n)));
  expect(await screen.findByText('1.234567 ZUN')).toBeOnTheScreen();

  await act(() => useWalletStore.getState().setActiveAccount(second!.id));
  expect(screen.getByText(second!.address)).toBeOnTheScreen();
  expect(screen.queryByText('1.234567 ZUN')).toBeNull();
  expect(await screen.findByText('-- ZUN')).toBeOnTheScreen();
});

test('returning to the app refreshes the balance, but not again within a short time', async () => {
  let amount = 0n;
  mockBalances((address) => balanceOf(address, amount));
  const request = jest.spyOn(MultiNetworkBalanceService, 'getAggregatedBalance');
  await open();
  await screen.findByText('0.000000 ZUN');
  request.mockClear();

  amount = 50_000_000n;
  await returnAfter(1);
  expect(request).not.toHaveBeenCalled();
  expect(screen.getByText('0.000000 ZUN')).toBeOnTheScreen();
  await returnAfter(60);
  await screen.findByText('50.000000 ZUN');
  await returnAfter(1);
  expect(request).toHaveBeenCalledTimes(1);
});

test('the title names the coin whose balance is shown', async () => {
  mockBalances((address) => balanceOf(address, 5_000_000n));
  await open();
  expect(screen.getByText('Receive ZUN')).toBeOnTheScreen();
  await screen.findByText('5.000000 ZUN');

  await act(() => useNetworkStore.setState({ currentNetwork: 'algorand-mainnet' }));
  expect(screen.getByText('Receive ALGO')).toBeOnTheScreen();
  expect(screen.queryByText(/ZUN$/)).toBeNull();
  await act(() => useNetworkStore.setState({ currentNetwork: 'zun-mainnet' }));
});

test('an amount that could not be refreshed shows its time', async () => {
  mockBalances((address) => balanceOf(address, 5_000_000n));
  await open();
  await screen.findByText('Current Balance');
  mockBalances(() => Promise.reject(new Error('No network')));
  await returnAfter(60);
  expect(await screen.findByText(/^Last known, \d/)).toBeOnTheScreen();
  expect(screen.getByText('5.000000 ZUN')).toBeOnTheScreen();
});

test('while the screen is visible, only a changed amount reloads the balances of all assets', async () => {
  jest.useFakeTimers();
  let amount = 0n;
  // Missing prices are requested again, at growing intervals
  mockBalances((address) => ({ ...balanceOf(address, amount), lacksPrices: true }));
  const ask = jest.spyOn(MultiNetworkBalanceService, 'getAggregatedBalance');
  await open();
  await screen.findByText('0.000000 ZUN');
  await act(() => jest.advanceTimersByTimeAsync(160_000));
  ask.mockClear();
  await act(() => jest.advanceTimersByTimeAsync(60_000));
  expect(ask).not.toHaveBeenCalled();

  amount = 50_000_000n;
  await act(() => jest.advanceTimersByTimeAsync(21_000));
  expect(screen.getByText('50.000000 ZUN')).toBeOnTheScreen();
  jest.useRealTimers();
});

test.each([
  ['Copy Address', true, 'Copied!', 'Address copied to clipboard'],
  ['Copy Address', false, 'Error', 'Failed to copy address'],
  ['Share Address', false, 'Error', 'Failed to share address'],
])('"%s" (possible: %s) shows "%s"', async (button, isPossible, title, message) => {
  const [account] = await open();
  const actions = [jest.spyOn(clipboard, 'setString'), jest.mocked(share)] as jest.Mock[];
  for (const action of actions) {
    if (isPossible) action.mockResolvedValue(undefined);
    else action.mockRejectedValue(new Error('Not allowed'));
  }
  await fireEvent.press(screen.getByRole('button', { name: button }));
  expect(showDialog).toHaveBeenLastCalledWith(title, message);
  if (isPossible) expect(clipboard.setString).toHaveBeenCalledWith(account!.address);
});
