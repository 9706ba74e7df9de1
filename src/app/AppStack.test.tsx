import { NavigationContainer } from '@react-navigation/native';
import { act, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { AppStack } from './AppStack';
import { lazyScreen } from './lazyScreen';
import { firstScreen } from './start/firstScreen';

let show = () => {};
const code = new Promise<void>((resolve) => (show = resolve));
const Home = lazyScreen('HomeScreen', async () => {
  await code;
  return { HomeScreen: () => <Text>Balances</Text> };
});
const MainTabNavigator = () => (
  <>
    <Text>Tabs</Text>
    <Home />
  </>
);
jest.mock('./start/startRoute', () => ({ readStartRoute: async () => 'Main' }));
jest.mock('./tabs/MainTabNavigator', () => ({ MainTabNavigator: () => MainTabNavigator() }));
jest.mock('./start/connectWalletStore', () => ({ connectWalletStore() {} }));

test('`firstScreen.rendered` resolves after the screen inside the tabs has rendered, not after the tabs', async () => {
  const onRendered = jest.fn();
  void firstScreen.rendered.then(onRendered);
  await render(
    <NavigationContainer>
      <AppStack />
    </NavigationContainer>,
  );
  await screen.findByText('Tabs');
  expect(onRendered).not.toHaveBeenCalled();
  await act(async () => show());
  await screen.findByText('Balances');
  expect(onRendered).toHaveBeenCalled();
});
