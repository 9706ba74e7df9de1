import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import {
  NavigationContainer,
  createNavigationContainerRef,
  usePreventRemove,
} from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';

import { returnToSettingsMain } from './returnToSettingsMain';

const Tabs = createBottomTabNavigator();
const Stack = createNativeStackNavigator();
const navigation = createNavigationContainerRef<Record<string, object | undefined>>();
const onPreventRemove = jest.fn();

function AtRisk({ route }: { route: { params?: { isAtRisk?: boolean } } }) {
  usePreventRemove(route.params?.isAtRisk === true, onPreventRemove);
  return <Text>Backup</Text>;
}

const Settings = () => (
  <Stack.Navigator>
    <Stack.Screen name="SettingsMain">{() => <Text>Menu</Text>}</Stack.Screen>
    <Stack.Screen name="Backup" component={AtRisk} />
  </Stack.Navigator>
);

test.each([
  [true, 'Backup'],
  [false, 'SettingsMain'],
])(
  'from another tab, with unsaved work: %s, the settings open at "%s"',
  async (isAtRisk, shown) => {
    await render(
      <NavigationContainer ref={navigation}>
        <Tabs.Navigator>
          <Tabs.Screen name="Home">{() => <Text>Balance</Text>}</Tabs.Screen>
          <Tabs.Screen
            name="Settings"
            component={Settings}
            listeners={({ navigation: tab }) => ({
              tabPress: () => !tab.isFocused() && returnToSettingsMain(tab),
            })}
          />
        </Tabs.Navigator>
      </NavigationContainer>,
    );
    await fireEvent.press(screen.getByRole('button', { name: /Settings/ }));
    await act(async () => navigation.navigate('Backup', { isAtRisk }));
    await fireEvent.press(screen.getByRole('button', { name: /Home/ }));
    await fireEvent.press(screen.getByRole('button', { name: /Settings/ }));
    expect(navigation.getCurrentRoute()!.name).toBe(shown);
    expect(onPreventRemove).toHaveBeenCalledTimes(isAtRisk ? 1 : 0);
    onPreventRemove.mockClear();
  },
);
