import { NavigationContainer, createNavigationContainerRef } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Alert, Text } from 'react-native';
import { getAccountSecret, storeAccountSecret } from '@/services/accountImport/accountSecrets';
import type { ScannedAccount } from '@/services/accountImport/types';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { AuthProvider } from '@/stores/auth/AuthProvider';
import type { RouteParamList, SecuritySetupParams } from '@/navigation/routes';
import { SecuritySetupScreen } from './SecuritySetupScreen';

const PIN = '135791';
const Stack = createNativeStackNavigator<RouteParamList>();
const navigation = createNavigationContainerRef<RouteParamList>();
const alert = jest.spyOn(Alert, 'alert');

async function openSetup(params: SecuritySetupParams) {
  await render(
    <AuthProvider>
      <NavigationContainer ref={navigation}>
        <Stack.Navigator screenOptions={{ headerShown: false }}>
          <Stack.Screen name="Onboarding">{() => <Text>Welcome</Text>}</Stack.Screen>
          <Stack.Screen name="SecuritySetup" component={SecuritySetupScreen} />
          <Stack.Screen name="Main">{() => <Text>Home</Text>}</Stack.Screen>
        </Stack.Navigator>
      </NavigationContainer>
    </AuthProvider>,
  );
  await waitFor(() => expect(navigation.isReady()).toBe(true));
  await waitFor(() => navigation.navigate('SecuritySetup', params));
  await screen.findByText('Security Setup');
}

async function complete(pin = PIN, confirmation = pin) {
  await fireEvent.changeText(screen.getByLabelText('Create 6-digit PIN'), pin);
  await fireEvent.changeText(screen.getByLabelText('Confirm PIN'), confirmation);
  await fireEvent.press(screen.getByRole('button', { name: 'Complete Setup' }));
}

beforeEach(() => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  alert.mockReset();
});
afterEach(async () => {
  await AccountSecureStorage.clearAll();
  await Accounts.clearAllWallets();
});

test('opens the new wallet, without a way back to its recovery phrase', async () => {
  const { account, mnemonic } = Accounts.generateWallet();
  await openSetup({ source: 'create', secretId: storeAccountSecret({ mnemonic }) });
  await complete();

  await screen.findByText('Home');
  expect(navigation.getRootState()!.routes.map(({ name }) => name)).toEqual(['Main']);
  expect(await Accounts.getAllAccounts()).toMatchObject([
    { address: account.address, label: 'Main Account' },
  ]);
  expect(await AccountSecureStorage.verifyPin(PIN)).toBe(true);
});

test('can be completed after a failure, also with another PIN', async () => {
  await Accounts.createStandardAccount({});
  await openSetup({});
  const failing = jest.spyOn(AccountSecureStorage, 'setBiometricEnabled');
  for (const pin of [PIN, '246802']) {
    failing.mockRejectedValueOnce(new Error('The store is full'));
    await complete(pin);
    await waitFor(() => expect(alert.mock.lastCall?.[1]).toContain('The store is full'));
    alert.mockReset();
  }
  await complete('246802');
  await screen.findByText('Home');
  expect(await AccountSecureStorage.verifyPin('246802')).toBe(true);
});

test('sets no PIN if the phrase has been wiped', async () => {
  await openSetup({ source: 'create', secretId: 'gone' });
  await complete();
  await waitFor(() => expect(alert.mock.lastCall?.[1]).toContain('unavailable'));
  expect(await AccountSecureStorage.hasPin()).toBe(false);
});

test.each([
  ['1357', '1357', 'PIN must be 6 digits'],
  [PIN, '135792', 'PINs do not match'],
])('the PIN "%s" confirmed by "%s" stores nothing', async (pin, confirmation, message) => {
  await openSetup({ source: 'ledger' });
  await complete(pin, confirmation);
  expect(alert).toHaveBeenCalledWith('Error', message, expect.anything(), undefined);
  expect(await AccountSecureStorage.hasPin()).toBe(false);
  expect(screen.getByText('Security Setup')).toBeTruthy();
});

test('imports scanned accounts, reports a failed one and wipes all secrets', async () => {
  const [good, bad] = [Accounts.generateWallet(), Accounts.generateWallet()];
  await Accounts.addWatchAccount({ address: good.account.address });
  const [watched] = await Accounts.getAllAccounts();
  const scanned = (address: string, more: Partial<ScannedAccount>): ScannedAccount => ({
    id: address,
    type: 'standard',
    address,
    name: 'Scanned',
    isValid: true,
    isDuplicate: false,
    ...more,
  });
  const secretIds = [good.mnemonic, 'no phrase at all'].map((mnemonic) =>
    storeAccountSecret({ mnemonic }),
  );
  await openSetup({
    source: 'qr',
    accounts: [
      scanned(good.account.address, {
        secretId: secretIds[0],
        isUpgrade: true,
        existingAccountId: watched!.id,
      }),
      scanned(bad.account.address, { secretId: secretIds[1] }),
    ],
  });
  await complete();

  await screen.findByText('Home');
  expect(alert).toHaveBeenCalledWith(
    'Import Warning',
    '1 accounts imported successfully. 1 accounts failed to import.',
    expect.anything(),
    undefined,
  );
  expect(await Accounts.getAllAccounts()).toMatchObject([
    { address: good.account.address, type: 'standard', label: 'Scanned' },
  ]);
  await waitFor(() => expect(secretIds.map(getAccountSecret)).toEqual([undefined, undefined]));
});
