import { BottomSheetModalProvider } from '@gorhom/bottom-sheet';
import { DefaultTheme, NavigationContainer } from '@react-navigation/native';
import { StyleSheet } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { AuthGuard } from '@/components/lock/AuthGuard';
import { WaitingCard } from '@/components/signing/outcome/WaitingCard';
import { SheetBackground } from '@/components/ui/overlays/SheetBackground';
import {
  ignoreFirstTouchesUnlessTyping,
  isMisdirectedTouch,
} from '@/platform/input/useIgnoreFirstTouches';
import { AuthProvider } from '@/stores/auth/AuthProvider';
import { useTheme } from '@/theme/useTheme';
import { AppStack } from './AppStack';
import { attachNavigation } from './navigationRef';

// Not imported, so that release builds don't include it
const DeveloperTools = __DEV__
  ? // eslint-disable-next-line @typescript-eslint/no-require-imports -- see above
    (require('./developer/DeveloperTools') as typeof import('./developer/DeveloperTools'))
      .DeveloperTools
  : undefined;

/** The lock screen must cover everything, including sheets. */
function NavigationActivityWrapper() {
  return (
    <AuthGuard>
      <BottomSheetModalProvider>
        <SheetBackground>
          <AppStack />
          <WaitingCard />
        </SheetBackground>
      </BottomSheetModalProvider>
    </AuthGuard>
  );
}

export function AppNavigator() {
  const { theme, isDark } = useTheme();
  const { primary, background, card, text, border } = theme.colors;
  const navigationTheme = {
    ...DefaultTheme,
    dark: isDark,
    colors: { primary, background, card, text, border, notification: theme.colors.error },
  };

  return (
    <GestureHandlerRootView
      style={styles.fill}
      onStartShouldSetResponderCapture={isMisdirectedTouch}
    >
      <AuthProvider>
        {DeveloperTools && <DeveloperTools />}
        <NavigationContainer
          ref={attachNavigation}
          theme={navigationTheme}
          documentTitle={{ enabled: false }}
          onStateChange={ignoreFirstTouchesUnlessTyping}
        >
          <NavigationActivityWrapper />
        </NavigationContainer>
      </AuthProvider>
    </GestureHandlerRootView>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
