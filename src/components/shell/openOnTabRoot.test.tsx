import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import {
  NavigationContainer,
  createNavigationContainerRef,
  type NavigationProp,
  usePreventRemove,
} from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, render } from '@testing-library/react-native';
import { useEffect } from 'react';
import { openOnTabRoot } from './openOnTabRoot';

type Params = Record<string, object | undefined>;
const Root = createNativeStackNavigator<Params>();
const Tabs = createBottomTabNavigator<Params>();
const Stack = createNativeStackNavigator<Params>();
const container = createNavigationContainerRef<Params>();
let navigation: NavigationProp<Params>;

const Empty = () => null;
function AtRisk() {
  usePreventRemove(true, () => {});
  return null;
}
const Home = () => (
  <Stack.Navigator>
    {['HomeMain', 'Send', 'Receive'].map((name) => (
      <Stack.Screen key={name} name={name} component={Empty} />
    ))}
    <Stack.Screen name="Backup" component={AtRisk} />
  </Stack.Navigator>
);
const Main = (props: { navigation: NavigationProp<Params> }) => {
  useEffect(() => void (navigation = props.navigation));
  return (
    <Tabs.Navigator>
      <Tabs.Screen name="Friends" component={Empty} />
      <Tabs.Screen name="Home" component={Home} />
    </Tabs.Navigator>
  );
};

const openScreens = () => {
  const [main] = container.getRootState()!.routes;
  const home = main!.state!.routes.find(({ name }) => name === 'Home')!;
  return home.state!.routes.map(({ name }) => name);
};
const choose = (screen: string) => act(async () => openOnTabRoot(navigation, 'Home', screen));

test('after opening several screens in a row, only the last is open above the first one', async () => {
  await render(
    <NavigationContainer ref={container}>
      <Root.Navigator>
        <Root.Screen name="Main" component={Main as never} />
      </Root.Navigator>
    </NavigationContainer>,
  );
  for (const screen of ['Send', 'Receive', 'Send', 'Send', 'Receive']) {
    await choose(screen);
    expect(openScreens()).toEqual(['HomeMain', screen]);
  }

  await act(async () => container.navigate('Backup'));
  await act(async () => container.navigate('Friends'));
  await choose('Send');
  expect(container.getCurrentRoute()!.name).toBe('Backup');
});
