import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { render, type RenderOptions } from '@testing-library/react-native';
import type { ComponentType } from 'react';

/** The screens of a tab by name, of which the first one is open at the start. */
type Screens = Record<string, ComponentType<any>>;

/** Renders tabs that are stacks of screens, inside of the root stack as in the app. */
export async function renderTabs(tabs: Record<string, Screens>, options?: RenderOptions) {
  const navigation = createNavigationContainerRef<Record<string, object | undefined>>();
  const Root = createNativeStackNavigator();
  const Tabs = createBottomTabNavigator();
  const stacks = Object.entries(tabs).map(([tab, screens]) => {
    const Stack = createNativeStackNavigator();
    const TabStack = () => (
      <Stack.Navigator>
        {Object.entries(screens).map(([name, component]) => (
          <Stack.Screen key={name} name={name} component={component} />
        ))}
      </Stack.Navigator>
    );
    return <Tabs.Screen key={tab} name={tab} component={TabStack} />;
  });
  const Main = () => (
    <Tabs.Navigator screenOptions={{ headerShown: false }}>{stacks}</Tabs.Navigator>
  );
  await render(
    <NavigationContainer ref={navigation}>
      <Root.Navigator>
        <Root.Screen name="Main" component={Main} />
      </Root.Navigator>
    </NavigationContainer>,
    options,
  );
  /** The names of the screens that are open in a tab. */
  const openScreens = (tab: string) => {
    const [main] = navigation.getRootState()!.routes;
    const { state } = main!.state!.routes.find(({ name }) => name === tab)!;
    return state!.routes.map(({ name }) => name);
  };
  return { navigation, openScreens };
}
