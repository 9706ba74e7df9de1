/*
 * Mounts the form for watch accounts inside nested navigators, with the wallet store behind it, to
 * check where the user lands after adding an account. The root stack holds the settings, a stack
 * of their own, and a `Main` route that is just a text. Both tests open the settings, add the same
 * address through the form and press the button of the alert that follows. They differ in what the
 * settings had open before: nothing of value, or a new recovery phrase.
 */
import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Alert, Text } from 'react-native';

import { person } from '~/devnet/people';
import { createWatchWallet } from '~/tests/support/walletFixture';
import type { RouteParamList } from '@/navigation/routes';
import { CreateAccountScreen } from '@/screens/onboarding/create/CreateAccountScreen';
import { AuthProvider } from '@/stores/auth/AuthProvider';
import { useWalletStore } from '@/stores/walletStore';
import { AddWatchAccountScreen } from './AddWatchAccountScreen';

const Root = createNativeStackNavigator<Pick<RouteParamList, 'Main' | 'Settings'>>();
const Settings =
  createNativeStackNavigator<
    Pick<RouteParamList, 'AboutScreen' | 'CreateAccount' | 'AddWatchAccount'>
  >();
/**
 * Lets the tests navigate and read the current route from outside the rendered tree.
 */
const navigation = createNavigationContainerRef<RouteParamList>();

const { address } = person('dave');

async function openSettings() {
  jest.spyOn(console, 'warn').mockReturnValue();
  await createWatchWallet(1);
  // The first screen of each stack is its initial one, so the tests begin at `AboutScreen` within
  // `Settings`.
  await render(
    <AuthProvider>
      <NavigationContainer ref={navigation}>
        <Root.Navigator screenOptions={{ headerShown: false }}>
          <Root.Screen name="Settings">
            {() => (
              <Settings.Navigator screenOptions={{ headerShown: false }}>
                <Settings.Screen name="AboutScreen">{() => <Text>About</Text>}</Settings.Screen>
                <Settings.Screen name="CreateAccount" component={CreateAccountScreen} />
                <Settings.Screen name="AddWatchAccount" component={AddWatchAccountScreen} />
              </Settings.Navigator>
            )}
          </Root.Screen>
          <Root.Screen name="Main">{() => <Text>Wallet</Text>}</Root.Screen>
        </Root.Navigator>
      </NavigationContainer>
    </AuthProvider>,
  );
}

async function addWatchAccount() {
  // The mock shows no alert, so nothing can be pressed on the screen. The button's handler is
  // called by hand further down.
  const alert = jest.spyOn(Alert, 'alert').mockReturnValue();
  await act(async () => navigation.navigate('Settings', { screen: 'AddWatchAccount' }));
  await fireEvent.changeText(screen.getByLabelText('Algorand Address *'), address);
  await fireEvent.press(screen.getByRole('button', { name: 'Add Watch Account' }));
  await waitFor(() => expect(alert).toHaveBeenCalled());
  // The third argument of `Alert.alert` is the list of buttons. Navigation happens in the
  // `onPress` of the first, so the route can be checked only after this call.
  await act(async () => alert.mock.lastCall![2]![0]!.onPress!());
  // `Main` has no tabs in this test, so the chosen tab shows only in the route's parameters.
  expect(navigation.getCurrentRoute()).toMatchObject({ name: 'Main', params: { screen: 'Home' } });
}

test('a new watch account is chosen and shown, whatever the settings had open', async () => {
  await openSettings();
  await addWatchAccount();
  // A single route means that the settings are gone from the root stack, with all they had open.
  // `openHome` resets the root like this when no phrase is at risk.
  expect(navigation.getRootState()?.routes).toHaveLength(1);
  // The address is looked up through the active id, so an account that was added but not selected
  // fails the test.
  const { accounts, activeAccountId } = useWalletStore.getState().wallet!;
  expect(accounts.find(({ id }) => id === activeAccountId)!.address).toBe(address);
});

test('a recovery phrase that is being written down in the settings stays there', async () => {
  await openSettings();
  await act(async () => navigation.navigate('Settings', { screen: 'CreateAccount' }));
  await fireEvent.press(screen.getByRole('button', { name: 'Generate New Account' }));
  // A function, so that the word is read anew from the screen after navigating. The label is the
  // position followed by the word.
  const firstWord = () => screen.getByLabelText(/^1: [a-z]+$/).props.accessibilityLabel;
  const before = firstWord();
  await addWatchAccount();
  // Works only if the settings still lie beneath `Main`. The form has to be closed by now, or it
  // would cover the screen with the phrase.
  await act(async () => navigation.goBack());
  expect(firstWord()).toBe(before);
});
