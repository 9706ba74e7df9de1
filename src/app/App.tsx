import { StatusBar } from 'expo-status-bar';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { DialogHost } from '@/components/modals/DialogHost';
import { KeyboardProvider } from '@/platform/input/keyboard';
import { testCryptoPolyfills } from '@/platform/runtime/polyfills';
import { useFontsReady } from '@/theme/fonts';
import { ThemeProvider } from '@/theme/ThemeProvider';
import { useTheme } from '@/theme/useTheme';
import { addDebugEntry } from '@/utils/debugLog';
import { AppFrame } from '@/platform/views/AppFrame';
import { AppNavigator } from './AppNavigator';
import { ErrorBoundary } from './ErrorBoundary';
import { Toasts } from './Toasts';
import { useStatusBarStyle } from './useStatusBarStyle';

export function App() {
  return (
    <ErrorBoundary>
      <ThemeProvider>
        <AppFrame>
          <KeyboardProvider>
            <AppContent />
          </KeyboardProvider>
        </AppFrame>
      </ThemeProvider>
    </ErrorBoundary>
  );
}

function AppContent() {
  const { theme, themeMode, isDark } = useTheme();
  const { background, statusBar } = theme.colors;
  const fontsReady = useFontsReady();

  useEffect(() => {
    addDebugEntry('App startup initiated');
    if (testCryptoPolyfills()) addDebugEntry('Crypto polyfills initialized successfully');
    else {
      console.warn(
        'Crypto polyfills are not working correctly. Wallet functionality may be impaired.',
      );
    }
  }, []);

  useEffect(() => {
    console.log('Theme changed:', { mode: theme.mode, themeMode, isDark, statusBar });
  }, [theme.mode, themeMode, isDark, statusBar]);

  return (
    <View style={[styles.fill, { backgroundColor: background }]}>
      <AppStatusBar />
      <Toasts>
        {fontsReady && <AppNavigator />}
        <DialogHost />
      </Toasts>
    </View>
  );
}

/** iPhones ignore it while there is a navigator, which has the same style (see `AppStack`). */
const AppStatusBar = () => <StatusBar style={useStatusBarStyle()} animated />;

const styles = StyleSheet.create({ fill: { flex: 1 } });
