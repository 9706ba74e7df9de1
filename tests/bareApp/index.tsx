import { BottomSheetModalProvider } from '@gorhom/bottom-sheet';
import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { registerRootComponent } from 'expo';
import { Text } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import Animated from 'react-native-reanimated';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import Toast from 'react-native-toast-message';

const Stack = createNativeStackNavigator();
const Tabs = createBottomTabNavigator();

const Empty = () => (
  <Animated.View>
    <Text accessibilityRole="header">Empty</Text>
  </Animated.View>
);
const Main = () => (
  <Tabs.Navigator>
    <Tabs.Screen name="Empty" component={Empty} />
  </Tabs.Navigator>
);

/** An empty screen with the wallet's libraries, as the baseline of scripts/bench/startup.mjs. */
function BareApp() {
  return (
    <SafeAreaProvider>
      <GestureHandlerRootView>
        <NavigationContainer>
          <BottomSheetModalProvider>
            <Stack.Navigator screenOptions={{ headerShown: false }}>
              <Stack.Screen name="First" component={Empty} />
              <Stack.Screen name="Main" component={Main} />
            </Stack.Navigator>
          </BottomSheetModalProvider>
        </NavigationContainer>
      </GestureHandlerRootView>
      <Toast />
    </SafeAreaProvider>
  );
}

registerRootComponent(BareApp);
