import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import type { ReactNode } from 'react';

const Stack = createNativeStackNavigator();

/** For components and hooks that only work inside of a screen. */
export const InScreen = ({ children }: { children: ReactNode }) => (
  <NavigationContainer>
    <Stack.Navigator screenOptions={{ headerShown: false }}>
      <Stack.Screen name="Main">{() => children}</Stack.Screen>
    </Stack.Navigator>
  </NavigationContainer>
);
