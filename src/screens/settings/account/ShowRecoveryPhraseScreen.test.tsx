import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Alert, Text } from 'react-native';

import { person } from '~/devnet/people';
import type { RouteParamList } from '@/navigation/routes';
import { biometrics, secureStorage } from '@/platform/adapters';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { nameWithAddress } from '@/services/network/names/accountName';
import { AuthProvider, useAuth } from '@/stores/auth/AuthProvider';
import { useWalletStore } from '@/stores/walletStore';
import { ShowRecoveryPhraseScreen } from './ShowRecoveryPhraseScreen';

const PIN = '135791';
const alice = person('alice');
const Stack = createNativeStackNavigator<RouteParamList>();
const navigation = createNavigationContainerRef<RouteParamList>();

function Lock() {
  const { lock, unlock, authState } = useAuth();
  if (authState.startCheck !== 'done') return null;
  return authState.isLocked ? (
    <Text onPress={() => unlock(PIN)}>Unlock</Text>
  ) : (
    <Text onPress={lock}>Lock</Text>
  );
}

async function open({ withFinger }: { withFinger: boolean }) {
  await AccountSecureStorage.storePin(PIN);
  const { id } = await Accounts.importStandardAccount({ mnemonic: alice.mnemonic });
  await AccountSecureStorage.setBiometricEnabled(withFinger);
  await render(
    <AuthProvider>
      <Lock />
      <NavigationContainer ref={navigation}>
        <Stack.Navigator screenOptions={{ headerShown: false }}>
          <Stack.Screen name="SettingsMain">{() => <Text>Settings</Text>}</Stack.Screen>
          <Stack.Screen name="ShowRecoveryPhrase" component={ShowRecoveryPhraseScreen} />
          <Stack.Screen name="CreateAccount">{() => <Text>Another</Text>}</Stack.Screen>
        </Stack.Navigator>
      </NavigationContainer>
    </AuthProvider>,
  );
  await fireEvent.press(await screen.findByText('Unlock'));
  await screen.findByText('Lock');
  return id;
}
const show = () =>
  act(async () =>
    navigation.navigate('ShowRecoveryPhrase', { accountAddress: alice.address } as never),
  );
const phrase = () => screen.findByText('Your 25-Word Recovery Phrase');

beforeEach(() => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
});
afterEach(async () => {
  await AccountSecureStorage.clearAll();
  await Accounts.clearAllWallets();
  jest.restoreAllMocks();
});

test('where there are several keys, the page and the PIN prompt say whose phrase it is, and that it is not the only one', async () => {
  await open({ withFinger: false });
  await act(() => useWalletStore.getState().refresh());
  await show();
  expect(await screen.findByText(/is the master key to your wallet/)).toBeOnTheScreen();
  await act(async () => {
    await Accounts.importStandardAccount({ mnemonic: person('bob').mnemonic });
    const carol = await Accounts.importStandardAccount({ mnemonic: person('carol').mnemonic });
    await AccountSecureStorage.deleteAccount(carol.id); // missing, as after a move to a new phone
    await useWalletStore.getState().refresh();
  });
  const name = nameWithAddress((await Accounts.getAllAccounts())[0]!);
  expect(name).toContain(formatAddress(alice.address));
  expect(screen.getByText(`The recovery phrase of ${name} will be shown.`)).toBeOnTheScreen();
  expect(screen.getByText(name)).toBeOnTheScreen();
  expect(await screen.findByText(/has 2 accounts with their own phrases/)).toBeOnTheScreen();
  expect(screen.queryByText(/master key/)).toBeNull();
});

test('no PIN is asked for a phrase whose key is missing on this phone', async () => {
  const alert = jest.spyOn(Alert, 'alert').mockReturnValue();
  await AccountSecureStorage.deleteAccount(await open({ withFinger: false }));
  await show();
  await waitFor(() => expect(alert).toHaveBeenCalled());
  expect(alert.mock.lastCall![1]).toMatch(/is missing on this phone. Import its recovery phrase/);
  expect(screen.queryByLabelText('0 of 6 digits entered')).toBeNull();
});

test('the fingerprint of an earlier payment does not reveal the phrase', async () => {
  jest.spyOn(biometrics, 'getCapability').mockResolvedValue({ available: true, enrolled: true });
  const ask = jest.spyOn(secureStorage, 'getItemWithAuth');
  ask.mockImplementation((key) => secureStorage.getItem(key));
  const id = await open({ withFinger: true });
  await AccountSecureStorage.getPrivateKey(id);
  ask.mockClear();
  await show();
  await phrase();
  expect(ask).toHaveBeenCalledTimes(1);

  await AccountSecureStorage.getPrivateKey(id);
  expect(ask).toHaveBeenCalledTimes(2); // and the phrase's fingerprint doesn't authorise a payment
});

test.each([
  [
    'the user has left the screen',
    async () => {
      await act(async () => navigation.navigate('CreateAccount' as never));
      await act(async () => navigation.goBack());
    },
  ],
  [
    'the app was locked',
    async () => {
      await fireEvent.press(screen.getByText('Lock'));
      await fireEvent.press(await screen.findByText('Unlock'));
      await screen.findByText('Lock');
    },
  ],
])('after %s, the phrase requires the PIN again', async (_how, leave) => {
  await open({ withFinger: false });
  await show();
  const enterPin = async () => {
    await screen.findByLabelText('0 of 6 digits entered');
    for (const digit of PIN) await fireEvent.press(screen.getByRole('button', { name: digit }));
  };
  await enterPin();
  await phrase();
  await leave();
  await waitFor(() => expect(screen.getByLabelText('0 of 6 digits entered')).toBeTruthy());
  expect(screen.queryByText('Your 25-Word Recovery Phrase')).toBeNull();
  await enterPin();
  await phrase();
});
