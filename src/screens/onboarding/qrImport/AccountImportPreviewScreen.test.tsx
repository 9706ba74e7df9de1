import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Alert, Text } from 'react-native';

import { person } from '~/devnet/people';
import { createWatchWallet } from '~/tests/support/walletFixture';
import type { RouteParamList } from '@/navigation/routes';
import { CreateAccountScreen } from '@/screens/onboarding/create/CreateAccountScreen';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { AuthProvider, useAuth } from '@/stores/auth/AuthProvider';
import { AccountImportPreviewScreen } from './AccountImportPreviewScreen';

const Stack = createNativeStackNavigator<Pick<RouteParamList, 'Main' | 'AccountImportPreview'>>();
const navigation = createNavigationContainerRef<RouteParamList>();
const { address } = person('dave');
const scanned = { id: '1', address, name: 'Dave', isValid: true, isDuplicate: false };

test.each([
  ['keys', [{ type: 'standard' as const }], [/somebody sent you/]],
  ['an address', [{ type: 'watch' as const }], [/not send/]],
  ['both', [{ type: 'standard' as const }, { type: 'watch' as const }], [/somebody sent you/]],
  ['an account that the wallet has', [{ type: 'standard' as const, isDuplicate: true }], []],
])('a code with %s says what the owner can do, and who else', async (_, details, expected) => {
  const accounts = details.map((one, i) => ({ ...scanned, id: `${i}`, ...one }));
  await render(
    <AuthProvider>
      <NavigationContainer>
        <Stack.Navigator>
          <Stack.Screen
            name="AccountImportPreview"
            component={AccountImportPreviewScreen}
            initialParams={{ accounts, source: 'qr' }}
          />
        </Stack.Navigator>
      </NavigationContainer>
    </AuthProvider>,
  );
  const notes = await screen.findAllByText(/^Found|somebody sent you|not send/);
  expect(notes.slice(1).map(({ props }) => props.children)).toEqual(
    expected.map((text) => expect.stringMatching(text)),
  );
});

const PIN = '135791';

function Lock() {
  const { authState, unlock } = useAuth();
  const isLocked = authState.startCheck === 'done' && authState.isLocked;
  return <Text onPress={() => unlock(PIN)}>{isLocked ? 'Locked' : 'Unlocked'}</Text>;
}

test('a recovery phrase that is being written down survives the import of scanned accounts', async () => {
  jest.spyOn(console, 'warn').mockReturnValue();
  const alert = jest.spyOn(Alert, 'alert').mockReturnValue();
  const press = (button: number) => act(async () => alert.mock.lastCall![2]![button]!.onPress!());
  await createWatchWallet(1);
  await AccountSecureStorage.storePin(PIN);
  await render(
    <AuthProvider>
      <Lock />
      <NavigationContainer ref={navigation}>
        <Stack.Navigator screenOptions={{ headerShown: false }}>
          <Stack.Screen name="Main" component={CreateAccountScreen} />
          <Stack.Screen name="AccountImportPreview" component={AccountImportPreviewScreen} />
        </Stack.Navigator>
      </NavigationContainer>
    </AuthProvider>,
  );
  const lock = await screen.findByText('Locked');
  await act(async () => lock.props.onPress());
  await fireEvent.press(screen.getByRole('button', { name: 'Generate New Account' }));
  const firstWord = () => screen.getByLabelText(/^1: [a-z]+$/).props.accessibilityLabel;
  const before = firstWord();
  const params = { accounts: [{ ...scanned, type: 'watch' as const }], source: 'qr' as const };
  await act(async () => navigation.navigate('AccountImportPreview', params));
  await fireEvent.press(screen.getByRole('button', { name: 'Import Selected' }));
  await press(1);
  await waitFor(() => expect(alert.mock.lastCall![0]).toBe('Import Complete'));
  await press(0);
  expect(navigation.getRootState()?.routes).toMatchObject([{ name: 'Main' }]);
  expect(firstWord()).toBe(before);
});
