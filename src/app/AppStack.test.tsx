import { NavigationContainer } from '@react-navigation/native';
import { act, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { AppStack } from './AppStack';
import { lazyScreen } from './lazyScreen';
import { firstScreen } from './start/firstScreen';
import { loadMain, readStartRoute } from './start/startRoute';

jest.mock('./start/startRoute', () => ({ loadMain: jest.fn(), readStartRoute: jest.fn() }));

test('`firstScreen.rendered` resolves after the screen inside the tabs has rendered, not after the tabs', async () => {
  let show = () => {};
  const code = new Promise<void>((resolve) => (show = resolve));
  const HomeScreen = () => <Text>Balances</Text>;
  const Home = lazyScreen('HomeScreen', () => code.then(() => ({ HomeScreen })));
  const MainTabNavigator = () => (
    <>
      <Text>Tabs</Text>
      <Home />
    </>
  );
  jest.mocked(readStartRoute).mockResolvedValue('Main');
  jest.mocked(loadMain).mockResolvedValue({ MainTabNavigator });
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
