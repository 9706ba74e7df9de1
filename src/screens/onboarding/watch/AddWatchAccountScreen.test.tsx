import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Alert, Text } from 'react-native';

import { person } from '~/devnet/people';
import { createWatchWallet } from '~/tests/support/walletFixture';
import type { RouteParamList } from '@/navigation/routes';
import { AuthProvider } from '@/stores/auth/AuthProvider';
import { useWalletStore } from '@/stores/walletStore';
import { AddWatchAccountScreen } from './AddWatchAccountScreen';

const Root = createNativeStackNavigator<Pick<RouteParamList, 'Main' | 'Settings'>>();
const Settings =
  createNativeStackNavigator<Pick<RouteParamList, 'AboutScreen' | 'AddWatchAccount'>>();
const navigation = createNavigationContainerRef<RouteParamList>();

test('a new watch account is chosen and shown, whatever the settings had open', async () => {
  jest.spyOn(console, 'warn').mockReturnValue();
  const alert = jest.spyOn(Alert, 'alert').mockReturnValue();
  await createWatchWallet(1);
  await render(
    <AuthProvider>
      <NavigationContainer ref={navigation}>
        <Root.Navigator screenOptions={{ headerShown: false }}>
          <Root.Screen name="Settings">
            {() => (
              <Settings.Navigator screenOptions={{ headerShown: false }}>
                <Settings.Screen name="AboutScreen">{() => <Text>About</Text>}</Settings.Screen>
                <Settings.Screen name="AddWatchAccount" component={AddWatchAccountScreen} />
              </Settings.Navigator>
            )}
          </Root.Screen>
          <Root.Screen name="Main">{() => <Text>Wallet</Text>}</Root.Screen>
        </Root.Navigator>
      </NavigationContainer>
    </AuthProvider>,
  );
  await act(async () => navigation.navigate('Settings', { screen: 'AddWatchAccount' }));
  const { address } = person('dave');
  await fireEvent.changeText(screen.getByLabelText('Algorand Address *'), address);
  await fireEvent.press(screen.getByRole('button', { name: 'Add Watch Account' }));
  await waitFor(() => expect(alert).toHaveBeenCalled());
  await act(async () => alert.mock.lastCall![2]![0]!.onPress!());

  expect(navigation.getCurrentRoute()).toMatchObject({ name: 'Main', params: { screen: 'Home' } });
  const { accounts, activeAccountId } = useWalletStore.getState().wallet!;
  expect(accounts.find(({ id }) => id === activeAccountId)!.address).toBe(address);
});
