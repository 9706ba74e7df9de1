import { BottomSheetModalProvider } from '@gorhom/bottom-sheet';
import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import {
  createNavigationContainerRef,
  NavigationContainer,
  usePreventRemove,
} from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';

import { createWatchWallet } from '~/tests/support/walletFixture';
import { ThemeProvider } from '@/theme/ThemeProvider';
import { AirgapHomeScreen } from './AirgapHomeScreen';

type Params = Record<string, object | undefined>;
const Root = createNativeStackNavigator<Params>();
const Tabs = createBottomTabNavigator<Params>();
const Stack = createNativeStackNavigator<Params>();
const navigation = createNavigationContainerRef<Params>();

function Backup({ route }: { route: { params?: { isSaved?: boolean } } }) {
  usePreventRemove(route.params?.isSaved === false, () => {});
  return <Text>Backup</Text>;
}
const Signer = () => (
  <Stack.Navigator>
    <Stack.Screen name="AirgapHome" component={AirgapHomeScreen} />
  </Stack.Navigator>
);
const Settings = () => (
  <Stack.Navigator>
    <Stack.Screen name="SettingsMain">{() => <Text>Menu</Text>}</Stack.Screen>
    <Stack.Screen name="BackupWallet" component={Backup} />
  </Stack.Navigator>
);
const Main = () => (
  <Tabs.Navigator screenOptions={{ headerShown: false }}>
    <Tabs.Screen name="Home" component={Signer} />
    <Tabs.Screen name="Settings" component={Settings} />
  </Tabs.Navigator>
);

test('"Settings" opens the menu alone, or a backup that is not saved yet', async () => {
  await createWatchWallet(1);
  await render(
    <ThemeProvider>
      <BottomSheetModalProvider>
        <NavigationContainer ref={navigation}>
          <Root.Navigator>
            <Root.Screen name="Main" component={Main} />
          </Root.Navigator>
        </NavigationContainer>
      </BottomSheetModalProvider>
    </ThemeProvider>,
  );
  const openSettings = async () => {
    await act(async () => navigation.navigate('Home'));
    await fireEvent.press(await screen.findByRole('button', { name: 'Settings' }));
    const [main] = navigation.getRootState()!.routes;
    return main!.state!.routes[1]!.state!.routes.map(({ name }) => name);
  };
  expect(await openSettings()).toEqual(['SettingsMain']);
  await act(async () => navigation.navigate('BackupWallet', { isSaved: true }));
  expect(await openSettings()).toEqual(['SettingsMain']);
  await act(async () => navigation.navigate('BackupWallet', { isSaved: false }));
  expect(await openSettings()).toEqual(['SettingsMain', 'BackupWallet']);
});
