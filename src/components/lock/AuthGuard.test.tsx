import { untypedStorage } from '~/tests/support/untypedStorage';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Alert, type AlertButton, AppState, Text, TextInput } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { biometrics, secureStorage, storage } from '@/platform/adapters';
import { showDialog } from '@/platform/dialogs/dialogs';
import { reloadApp } from '@/platform/runtime/reloadApp';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { AuthProvider, useAuth } from '@/stores/auth/AuthProvider';
import { AuthGuard } from './AuthGuard';

jest.mock('@/platform/runtime/reloadApp', () => ({ reloadApp: jest.fn() }));

const PIN = '135791';
const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 47, left: 0, right: 0, bottom: 34 },
};
const alert = jest.spyOn(Alert, 'alert');
const lastAlert = () => alert.mock.lastCall as [string, string, AlertButton[]?];

const LockButton = () => <Text onPress={useAuth().lock}>Lock</Text>;

async function openApp() {
  await render(
    <SafeAreaProvider initialMetrics={metrics}>
      <AuthProvider>
        <AuthGuard>
          <TextInput accessibilityLabel="Note" defaultValue="" />
          <LockButton />
        </AuthGuard>
      </AuthProvider>
    </SafeAreaProvider>,
  );
}

async function enter(pin: string) {
  for (const digit of pin) await fireEvent.press(screen.getByRole('button', { name: digit }));
}

/** Doesn't use `waitFor`, as that times out at once with fake timers, while the PIN is hashed in real time. */
async function enterWrongPin() {
  const refused = new Promise<void>((resolve) => alert.mockImplementationOnce(() => resolve()));
  await enter('000000');
  await act(() => refused);
}

beforeEach(async () => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  alert.mockReset();
  await AccountSecureStorage.storePin(PIN);
  await MultiAccountWalletService.createStandardAccount({});
});
afterEach(async () => {
  jest.useRealTimers();
  await AccountSecureStorage.clearAll();
  await MultiAccountWalletService.clearAllWallets();
});

test('while the app is locked only the lock screen is accessible, and no other dialog opens', async () => {
  await openApp();
  await screen.findByText('Wallet Locked');
  expect(screen.queryByLabelText('Note')).toBeNull();
  showDialog('Payment sent', 'To somebody');
  expect(alert).not.toHaveBeenCalled();

  await enter(PIN);
  expect(await screen.findByLabelText('Note')).toBeTruthy();
  expect(screen.queryByText('Wallet Locked')).toBeNull();
  expect(lastAlert()[0]).toBe('Payment sent');
});

test('wrong PINs are counted, and five of them disable the keypad for 30 seconds', async () => {
  await openApp();
  await screen.findByText('Wallet Locked');
  for (const left of [4, 3, 2, 1]) {
    expect(screen.queryByText('Reset Application') !== null).toBe(left < 2);
    await enterWrongPin();
    expect(lastAlert().slice(0, 2)).toEqual(['Incorrect PIN', `${left} attempts remaining`]);
  }
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'queueMicrotask', 'nextTick'] });
  await enterWrongPin();
  expect(lastAlert().slice(0, 2)).toEqual(['Too Many Attempts', 'Wallet locked for 30 seconds']);
  expect(screen.getByRole('button', { name: '1' })).toBeDisabled();
  expect(screen.getByRole('button', { name: 'Reset Application' })).toBeEnabled();

  await act(async () => jest.advanceTimersByTime(30_000));
  expect(screen.getByRole('button', { name: '1' })).toBeEnabled();
  expect(screen.queryByText('Reset Application')).toBeNull();
});

test('the lockout ends on time when the app returns to the foreground, even if the clock was set back', async () => {
  const { mock } = jest.mocked(AppState.addEventListener);
  const earlier = mock.calls.length;
  await openApp();
  await screen.findByText('Wallet Locked');
  for (let i = 0; i < 5; i++) await enterWrongPin();
  const uptime = jest.spyOn(performance, 'now');
  const comeBack = (at: number) =>
    act(async () => {
      uptime.mockReturnValue(at);
      for (const [event, listener] of mock.calls.slice(earlier)) {
        if (event === 'change') listener('active');
      }
    });
  const now = performance.now();
  await comeBack(now);
  expect(screen.getByRole('button', { name: '1' })).toBeDisabled();
  await comeBack(now + 30_000);
  expect(screen.getByRole('button', { name: '1' })).toBeEnabled();
  uptime.mockRestore();
});

test('while a PIN is checked no other one can be entered', async () => {
  await openApp();
  await screen.findByText('Wallet Locked');
  let finishCheck = (_isRight: boolean) => {};
  const verify = jest
    .spyOn(AccountSecureStorage, 'verifyPin')
    .mockImplementation(() => new Promise((resolve) => (finishCheck = resolve)));
  await enter('000000');
  await fireEvent.press(screen.getByRole('button', { name: 'Delete' }));
  await enter('1');
  expect(verify).toHaveBeenCalledTimes(1);
  await act(async () => finishCheck(false));
  expect(lastAlert()[1]).toBe('4 attempts remaining');
  verify.mockRestore();
});

test('entered digits are cleared when the app goes to the background', async () => {
  const { mock } = jest.mocked(AppState.addEventListener);
  const earlier = mock.calls.length;
  await openApp();
  await screen.findByText('Wallet Locked');
  await enter(PIN.slice(0, 5));
  AppState.currentState = 'background';
  await act(async () => {
    for (const [event, listener] of mock.calls.slice(earlier)) {
      if (event === 'change') listener('background');
    }
  });
  expect(screen.getByLabelText('0 of 6 digits entered')).toBeTruthy();
  AppState.currentState = 'active';
});

test('a cancelled biometric prompt opens again when the user returns much later, but not when it closes', async () => {
  jest.spyOn(biometrics, 'getCapability').mockResolvedValue({ available: true, enrolled: true });
  const prompt = jest
    .spyOn(biometrics, 'authenticate')
    .mockResolvedValue({ success: false, error: 'user_cancel' });
  await AccountSecureStorage.setBiometricEnabled(true);
  const { mock } = jest.mocked(AppState.addEventListener);
  const earlier = mock.calls.length;
  let now = 0;
  const uptime = jest.spyOn(performance, 'now').mockImplementation(() => now);
  const change = (state: 'background' | 'active') =>
    act(async () => {
      AppState.currentState = state;
      for (const [event, listener] of mock.calls.slice(earlier))
        if (event === 'change') listener(state);
    });
  const leaveFor = async (milliseconds: number) => {
    await change('background');
    now += milliseconds;
    await change('active');
  };

  await openApp();
  await screen.findByText('Wallet Locked');
  expect(prompt).toHaveBeenCalledTimes(1);
  await leaveFor(100); // Android pauses the app while it shows the prompt
  expect(prompt).toHaveBeenCalledTimes(1);
  await leaveFor(5 * 60_000);
  expect(prompt).toHaveBeenCalledTimes(2);
  await leaveFor(100);
  expect(prompt).toHaveBeenCalledTimes(2);
  uptime.mockRestore();
});

test('a dialog that was open before can only be answered after the app is unlocked', async () => {
  await openApp();
  await screen.findByText('Wallet Locked');
  await enter(PIN);
  await screen.findByLabelText('Note');
  const onPress = jest.fn();
  showDialog('Delete Account', 'Its key is lost', [{ text: 'Delete', onPress }]);
  const pressButton = () => (lastAlert()[2]![0]!.onPress as () => void)();

  await fireEvent.press(screen.getByText('Lock'));
  await screen.findByText('Wallet Locked');
  pressButton(); // on iOS it stays visible above the lock screen
  expect(onPress).not.toHaveBeenCalled();
  expect(alert).toHaveBeenCalledTimes(1);

  await enter(PIN);
  await waitFor(() => expect(alert).toHaveBeenCalledTimes(2));
  pressButton();
  expect(onPress).toHaveBeenCalledTimes(1);
});

test('a PIN that cannot be checked does not count as wrong', async () => {
  await openApp();
  await screen.findByText('Wallet Locked');
  const read = jest.spyOn(secureStorage, 'getItem').mockRejectedValue(new Error('locked'));
  await enter(PIN);
  await waitFor(() => expect(lastAlert().slice(0, 2)).toEqual(['Error', 'Failed to verify PIN']));
  read.mockRestore();
});

test('a reset deletes everything except preferences and restarts the app', async () => {
  await untypedStorage.multiSet([
    ['@friends/list', '[{"name":"bob.zun"}]'],
    ['@zun_wallet_theme_mode', 'dark'],
  ]);
  await storage.setItem('zun_transaction_cache', '[]');
  await openApp();
  await screen.findByText('Wallet Locked');
  for (let i = 0; i < 3; i++) await enterWrongPin();
  await fireEvent.press(screen.getByRole('button', { name: 'Reset Application' }));

  const choose = async (title: string, choice: string) => {
    await waitFor(() => expect(lastAlert()[0]).toBe(title));
    const button = lastAlert()[2]!.find(({ text }) => text === choice);
    await act(async () => void (button!.onPress as () => void)());
  };
  await choose('Reset Application', 'Reset');
  await choose('Final Confirmation', 'Delete Everything');
  await choose('Reset Complete', 'OK');

  await waitFor(() => expect(reloadApp).toHaveBeenCalled());
  expect(screen.queryByLabelText('Note')).toBeNull(); // the old screens must not appear again
  expect(await untypedStorage.getAllKeys()).toEqual(['@zun_wallet_theme_mode']);
  expect(await storage.getAllKeys()).toEqual([]);
  expect(await AccountSecureStorage.hasPin()).toBe(false);
});
