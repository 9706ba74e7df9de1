import { BottomSheetModalProvider } from '@gorhom/bottom-sheet';
import { NavigationContainer, createNavigationContainerRef } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { KeyboardProvider } from 'react-native-keyboard-controller';
import { AuthGuard } from '../components/AuthGuard';
import type { RootStackParamList } from '../screens/routes';
import { AuthProvider } from '../stores/AuthProvider';
import { AppStack } from './AppStack';
import { startupServices } from './compose';
import { type Navigation, initializeServices } from './startup';

const container = createNavigationContainerRef<RootStackParamList>();

const navigation: Navigation = {
  isReady: () => container.isReady(),
  canGoBack: () => container.canGoBack(),
  goBack: () => container.goBack(),
  currentRoute: () => container.getCurrentRoute()?.name,
  navigate: (name, params) => container.navigate(...([name, params] as never)),
};

/** The lock stands around everything that can be opened, sheets included. */
function NavigationActivityWrapper() {
  return (
    <AuthGuard>
      <BottomSheetModalProvider>
        <AppStack />
      </BottomSheetModalProvider>
    </AuthGuard>
  );
}

export function AppNavigator() {
  const stopServices = useRef<() => void>(undefined);

  useEffect(() => {
    stopServices.current ??= initializeServices(startupServices, navigation);
    return () => {
      stopServices.current?.();
      stopServices.current = undefined;
    };
  }, []);

  return (
    <GestureHandlerRootView style={styles.fill}>
      <KeyboardProvider>
        <AuthProvider>
          <NavigationContainer ref={container} documentTitle={{ enabled: false }}>
            <NavigationActivityWrapper />
          </NavigationContainer>
        </AuthProvider>
      </KeyboardProvider>
    </GestureHandlerRootView>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
