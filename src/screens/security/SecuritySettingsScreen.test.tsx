import { untypedStorage } from '~/tests/support/untypedStorage';
import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Alert, type AlertButton, AppState, Text } from 'react-native';
import { biometrics, secureStorage } from '@/platform/adapters';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { AuthProvider, useAuth } from '@/stores/auth/AuthProvider';
import { authStore } from '@/stores/auth/lockState';
import { UnifiedAuthModal } from '@/components/signing/task/UnifiedAuthModal';
import type { RouteParamList } from '@/navigation/routes';
import { ChangePinScreen } from './changePin/ChangePinScreen';
import { SecuritySettingsScreen } from './SecuritySettingsScreen';

const PIN = '135791';
const NEW_PIN = '246802';
const Stack = createNativeStackNavigator<RouteParamList>();
const alert = jest.spyOn(Alert, 'alert');
const lastAlert = () => alert.mock.lastCall as [string, string, AlertButton[]?];

/** Replaces the lock screen. */
function LockState() {
  const { authState, unlock } = useAuth();
  if (authState.startCheck !== 'done') return null;
  return <Text onPress={() => unlock(PIN)}>{authState.isLocked ? 'Locked' : 'Open'}</Text>;
}

async function openSettings() {
  await render(
    <AuthProvider>
      <LockState />
      <NavigationContainer>
        <Stack.Navigator screenOptions={{ headerShown: false }}>
          <Stack.Screen name="SecuritySettings" component={SecuritySettingsScreen} />
          <Stack.Screen name="ChangePin" component={ChangePinScreen} />
        </Stack.Navigator>
      </NavigationContainer>
    </AuthProvider>,
  );
  await screen.findByText('Auto-Lock Timeout');
  await fireEvent.press(await screen.findByText(/^(Locked|Open)$/));
  await screen.findByText('Open');
}

async function submitPin(title: string, pin: string, button = 'Next') {
  await screen.findByText(title);
  await fireEvent.changeText(screen.getByLabelText(title, { exact: true }), pin);
  await fireEvent.press(screen.getByRole('button', { name: button }));
}
const expectAlert = (...texts: string[]) =>
  waitFor(() => expect(lastAlert().slice(0, texts.length)).toEqual(texts));

beforeEach(() => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  alert.mockReset();
});
afterEach(async () => {
  globalThis.ZUN_FINGERPRINT = undefined;
  await AccountSecureStorage.clearAll();
  await MultiAccountWalletService.clearAllWallets();
});

describe('the auto-lock timeout', () => {
  test('is chosen from the list', async () => {
    await openSettings();
    expect(screen.getByText('Locks after 5 minutes of inactivity')).toBeTruthy();
    await fireEvent.press(screen.getByRole('radio', { name: /^Never/ }));
    await expectAlert('Settings Updated', 'PIN timeout has been set to never');
    expect(screen.getByText('Auto-lock is disabled')).toBeTruthy();
    expect(await AccountSecureStorage.getPinTimeout()).toBe('never');
    expect(await untypedStorage.getItem('zun_pin_timeout_minutes')).toBe('never');
  });

  test('can be entered, up to 24 hours', async () => {
    await AccountSecureStorage.setPinTimeout(15);
    await openSettings();
    const field = screen.getByLabelText('Custom timeout (minutes)');
    expect(field).toHaveDisplayValue('15');
    for (const wrong of ['', '0', '1441', 'x']) {
      await fireEvent.changeText(field, wrong);
      await fireEvent.press(screen.getByRole('button', { name: 'Save' }));
      await expectAlert('Invalid Timeout');
    }
    expect(await AccountSecureStorage.getPinTimeout()).toBe(15);
    await fireEvent.changeText(field, '1');
    await fireEvent.press(screen.getByRole('button', { name: 'Save' }));
    await expectAlert('Settings Updated', 'PIN timeout has been set to 1 minute');
    expect(screen.getByText('Locks after 1 minute of inactivity')).toBeTruthy();
  });
});

test.each([
  [{ available: false, enrolled: false }, /no fingerprint or face scanner/, false],
  [{ available: true, enrolled: false }, /Set one up in its settings/, false],
  [{ available: false, enrolled: false, isDenied: true }, /Allow it in the phone’s settings/, true],
])(
  'if biometrics can’t be used, the screen says why: %j',
  async (capability, reason, isAllowed) => {
    const found = jest.spyOn(biometrics, 'getCapability').mockResolvedValue(capability);
    await openSettings();
    expect(await screen.findByText(reason)).toBeOnTheScreen();
    expect(screen.getByRole('switch')).toBeDisabled();
    expect(screen.queryAllByRole('button', { name: 'Open Settings' })).toHaveLength(
      isAllowed ? 1 : 0,
    );

    found.mockRestore();
    globalThis.ZUN_FINGERPRINT = () => true;
    await act(async () => {
      for (const [event, listener] of jest.mocked(AppState.addEventListener).mock.calls)
        if (event === 'change') listener('active');
    });
    await waitFor(() => expect(screen.getByRole('switch')).toBeEnabled());
    expect(screen.queryByText(reason)).toBeNull();
  },
);

test('an owner who forgot the PIN can turn biometrics on again after turning them off', async () => {
  globalThis.ZUN_FINGERPRINT = () => true;
  const turn = async (isOn: boolean) => {
    await waitFor(() => expect(screen.getByRole('switch')).toBeEnabled());
    await fireEvent(screen.getByRole('switch'), 'valueChange', isOn);
  };
  await openSettings();
  await turn(true);
  await expectAlert('Success', 'Biometric authentication has been enabled');
  await turn(false);
  await expectAlert('Success', 'Biometric authentication has been disabled'); // there is no PIN yet

  await AccountSecureStorage.storePin(PIN);
  await MultiAccountWalletService.createStandardAccount({});
  await screen.unmount();
  await openSettings();
  await turn(true);
  await turn(false);
  await waitFor(() => expect(lastAlert()[1]).toMatch(/disabled.*only your PIN/s));
  await turn(true);
  await expectAlert('Success', 'Biometric authentication has been enabled');
  expect(await AccountSecureStorage.isBiometricEnabled()).toBe(true);
});

describe('the PIN', () => {
  const createWalletWithPin = async () => {
    await AccountSecureStorage.storePin(PIN);
    await MultiAccountWalletService.createStandardAccount({});
  };
  const openPin = async () => {
    await openSettings();
    await fireEvent.press(screen.getByRole('button', { name: 'Change PIN' }));
  };

  /** Locking clears the entered PINs, as does leaving the screen. */
  const lockAndUnlock = async () => {
    await act(async () => authStore.setState({ isLocked: true }));
    await act(async () => authStore.setState({ isLocked: false }));
  };

  test('can be set for the first time, starting over after the app was locked', async () => {
    await openPin();
    await submitPin('Create PIN', NEW_PIN);
    await screen.findByText('Confirm PIN');
    await lockAndUnlock();
    await submitPin('Create PIN', PIN);
    await submitPin('Confirm PIN', NEW_PIN, 'Set PIN');
    await expectAlert('Error', 'PINs do not match. Please try again.');
    await submitPin('Confirm PIN', PIN, 'Set PIN');
    await expectAlert('PIN Set Successfully');
    expect(await AccountSecureStorage.verifyPin(PIN)).toBe(true);
  });

  test('can be changed after entering the current one', async () => {
    await createWalletWithPin();
    await openPin();
    await submitPin('Enter Current PIN', NEW_PIN);
    await expectAlert('Incorrect PIN', 'Incorrect PIN. 4 attempts remaining.');
    await submitPin('Enter Current PIN', PIN);
    await submitPin('Enter New PIN', PIN);
    await expectAlert('Error', 'New PIN must be different from current PIN');
    await submitPin('Enter New PIN', NEW_PIN);
    await submitPin('Confirm New PIN', NEW_PIN, 'Change PIN');
    await expectAlert('PIN Changed Successfully');
    expect(await AccountSecureStorage.verifyPin(NEW_PIN)).toBe(true);
  });

  test('is changed once after a double tap, and is cleared from the screen', async () => {
    await createWalletWithPin();
    await openPin();
    await submitPin('Enter Current PIN', PIN);
    await submitPin('Enter New PIN', NEW_PIN);
    const field = await screen.findByLabelText('Confirm New PIN', { exact: true });
    await fireEvent.changeText(field, NEW_PIN);
    const press = screen.getByRole('button', { name: 'Change PIN' }).props.onClick;
    await act(async () => {
      press({});
      press({});
    });
    await expectAlert('PIN Changed Successfully');
    expect(alert).toHaveBeenCalledTimes(1);
    expect(screen.queryByDisplayValue(NEW_PIN)).toBeNull();
  });

  test('has to be entered again after the app was locked', async () => {
    await createWalletWithPin();
    await openPin();
    await submitPin('Enter Current PIN', PIN);
    await submitPin('Enter New PIN', NEW_PIN);
    await screen.findByText('Confirm New PIN');
    await lockAndUnlock();
    expect(await screen.findByText('Enter Current PIN')).toBeTruthy();
    expect(screen.getByLabelText('Enter Current PIN', { exact: true })).toHaveDisplayValue('');
  });

  test('closes the screen after five wrong attempts', async () => {
    await createWalletWithPin();
    await openPin();
    for (let i = 1; i <= 5; i++) {
      await submitPin('Enter Current PIN', '000000');
      await waitFor(() => expect(alert).toHaveBeenCalledTimes(i));
    }
    expect(lastAlert()[0]).toBe('Too Many Attempts');
    await act(async () => void (lastAlert()[2]![0]!.onPress as () => void)());
    expect(await screen.findByText('Auto-Lock Timeout')).toBeTruthy();
  });

  test('has one limit of attempts, also for a reopened screen and for other screens', async () => {
    await createWalletWithPin();
    await openPin();
    for (let i = 1; i <= 5; i++) {
      await submitPin('Enter Current PIN', '000000');
      await waitFor(() => expect(alert).toHaveBeenCalledTimes(i));
      await fireEvent.press(screen.getByRole('button', { name: 'Go back' }));
      await fireEvent.press(await screen.findByRole('button', { name: 'Change PIN' }));
    }
    expect(lastAlert()[0]).toBe('Too Many Attempts');
    await screen.findByText('Too many failed PIN attempts. Please try again later.');
    await submitPin('Enter Current PIN', PIN);
    expect(screen.queryByText('Enter New PIN')).toBeNull();

    await render(
      <AuthProvider>
        <UnifiedAuthModal visible onSuccess={jest.fn()} onCancel={jest.fn()} />
      </AuthProvider>,
    );
    await act(async () => authStore.setState({ isLocked: false }));
    expect(screen.getByRole('button', { name: '1' })).toBeDisabled();
  });

  test('cannot be set anew while the secure storage cannot be read', async () => {
    await createWalletWithPin();
    await openSettings();
    const read = jest.spyOn(secureStorage, 'getItem').mockRejectedValue(new Error('locked'));
    await fireEvent.press(screen.getByRole('button', { name: 'Change PIN' }));
    const retry = await screen.findByRole('button', { name: 'Try Again' });
    expect(screen.queryByText('Create PIN')).toBeNull();
    read.mockRestore();
    await fireEvent.press(retry);
    expect(await screen.findByText('Enter Current PIN')).toBeTruthy();
  });
});
