import { NavigationContainer, createNavigationContainerRef } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Alert, Text } from 'react-native';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { AuthProvider, useAuth } from '@/stores/auth/AuthProvider';
import type { RouteParamList } from '@/navigation/routes';
import { getAccountSecret } from '@/services/accountImport/accountSecrets';
import { StorageFull } from '@/utils/errors/StorageFull';
import { CreateAccountScreen } from './CreateAccountScreen';

jest.mock('react-native/Libraries/Alert/Alert', () => ({ default: { alert: jest.fn() } }));

const Stack = createNativeStackNavigator<
  Pick<RouteParamList, 'SettingsMain' | 'CreateAccount'> &
    Pick<RouteParamList, 'SecuritySetup' | 'Main'>
>();
const navigation = createNavigationContainerRef<RouteParamList>();
const alert = jest.mocked(Alert.alert);

const PIN = '135791';

function Lock() {
  const { authState, unlock } = useAuth();
  const state = authState.startCheck === 'done' && (authState.isLocked ? 'Locked' : 'Unlocked');
  return <Text onPress={() => unlock(PIN)}>{state}</Text>;
}

/** Creates a phrase and opens the dialog that asks whether it is written down. */
async function openBackupConfirmation({ hasPin }: { hasPin: boolean }) {
  const { account } = Accounts.generateWallet();
  await Accounts.addWatchAccount({ address: account.address, label: 'Watched' });
  if (hasPin) await AccountSecureStorage.storePin(PIN);
  await render(
    <AuthProvider>
      <Lock />
      <NavigationContainer ref={navigation}>
        <Stack.Navigator screenOptions={{ headerShown: false }}>
          <Stack.Screen name="CreateAccount" component={CreateAccountScreen} />
          <Stack.Screen name="SettingsMain">{() => <Text>Settings</Text>}</Stack.Screen>
          <Stack.Screen name="SecuritySetup">{() => <Text>Security Setup</Text>}</Stack.Screen>
          <Stack.Screen name="Main">{() => <Text>Home</Text>}</Stack.Screen>
        </Stack.Navigator>
      </NavigationContainer>
    </AuthProvider>,
  );
  if (hasPin) await fireEvent.press(await screen.findByText('Locked'));
  await screen.findByText('Unlocked');
  await fireEvent.changeText(screen.getByLabelText('Account Name (optional)'), ' Savings ');
  await fireEvent.press(screen.getByRole('button', { name: 'Generate New Account' }));
  await fireEvent.press(screen.getByRole('button', { name: "I've Saved My Recovery Phrase" }));
}

const lastDialog = () => alert.mock.lastCall?.[1];

/** Presses a button of the dialog that opened last. */
const pressDialogButton = (text: string, times = 1) =>
  act(async () => {
    const button = alert.mock.lastCall?.[2]?.find((other) => other.text === text);
    for (let i = 0; i < times; i += 1) button?.onPress?.();
  });

beforeEach(() => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  alert.mockReset();
});
afterEach(async () => {
  await AccountSecureStorage.clearAll();
  await Accounts.clearAllWallets();
  jest.restoreAllMocks();
});

test.each(['setActiveAccount', 'getCurrentWallet'] as const)(
  'reports success once the account is stored, even if %s fails afterwards',
  async (step) => {
    await openBackupConfirmation({ hasPin: true });
    jest.spyOn(Accounts, step).mockRejectedValue(new Error('Disk full'));
    await pressDialogButton("Yes, I've Saved It", 2);

    await waitFor(() => expect(lastDialog()).toBe('New account created successfully!'));
    expect(await Accounts.getAllAccounts()).toMatchObject([
      { label: 'Watched' },
      { label: 'Savings' },
    ]);
    await pressDialogButton('OK');
    expect(navigation.getRootState()?.routes.map(({ name }) => name)).toEqual(['Main']);
  },
);

test.each([
  ['Failed to create new account', new Error('Error code 5: database is locked')],
  ['This phone’s storage is full. Free some space and try again.', new StorageFull()],
])('the user can try again when the account could not be stored: %s', async (text, error) => {
  const store = jest.spyOn(AccountSecureStorage, 'storeAccount');
  store.mockRejectedValueOnce(error);
  await openBackupConfirmation({ hasPin: true });
  await pressDialogButton("Yes, I've Saved It");
  await waitFor(() => expect(lastDialog()).toBe(text));

  await fireEvent.press(screen.getByRole('button', { name: "I've Saved My Recovery Phrase" }));
  await pressDialogButton("Yes, I've Saved It");
  await waitFor(() => expect(lastDialog()).toBe('New account created successfully!'));
  expect(await Accounts.getAllAccounts()).toHaveLength(2);
});

test('the phrase stays the same after a visit to another screen', async () => {
  await openBackupConfirmation({ hasPin: true });
  const words = () =>
    screen.getAllByLabelText(/^\d+: [a-z]+$/).map((word) => word.props.accessibilityLabel);
  const before = words();
  await act(async () => navigation.navigate('SettingsMain' as never));
  await act(async () => navigation.goBack());
  expect(before).toHaveLength(25);
  expect(words()).toEqual(before);
});

test('whoever starts again gets other words, and is told to compare them with the paper', async () => {
  await openBackupConfirmation({ hasPin: true });
  const word = () =>
    screen.getAllByLabelText(/^\d+: [a-z]+$/).map(({ props }) => props.accessibilityLabel);
  const before = word();
  await act(async () => navigation.goBack());
  await pressDialogButton('Go Back');
  await fireEvent.press(screen.getByRole('button', { name: 'Generate New Account' }));
  expect(word()).not.toEqual(before);
  await fireEvent.press(screen.getByRole('button', { name: "I've Saved My Recovery Phrase" }));
  expect(lastDialog()).toMatch(/Compare your paper with this page/);
});

test('without a PIN no key is stored: the phrase is kept in memory until the screen closes', async () => {
  await openBackupConfirmation({ hasPin: false });
  await pressDialogButton("Yes, I've Saved It");
  await screen.findByText('Security Setup');
  expect(await Accounts.getAllAccounts()).toHaveLength(1);
  const { secretId, ...others } = navigation.getCurrentRoute()!.params as { secretId: string };
  expect(others).toEqual({ source: 'create', accountLabel: 'Savings' });
  expect(getAccountSecret(secretId)?.mnemonic?.split(' ')).toHaveLength(25);
  await screen.unmount();
  expect(getAccountSecret(secretId)).toBeUndefined();
});
