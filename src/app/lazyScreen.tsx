import { type ComponentType, lazy, Suspense, useEffect } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useThemeColors } from '@/theme/useTheme';
import { firstScreen } from './start/firstScreen';

function Loading() {
  const colors = useThemeColors();
  return (
    <View style={styles.centre} accessibilityLabel="Loading">
      <ActivityIndicator color={colors.primary} />
    </View>
  );
}

const styles = StyleSheet.create({
  centre: { flex: 1, alignItems: 'center', justifyContent: 'center' },
});

function ReportFirstScreen() {
  useEffect(() => firstScreen.markRendered(), []);
  return null;
}

/**
 * A screen whose code is loaded when it is first opened, so that the app starts faster. Use `isNavigator` for navigators:
 * they don't count as the first rendered screen, as the screen inside may still be loading.
 */
export function lazyScreen<Name extends string>(
  name: Name,
  load: () => Promise<Record<Name, ComponentType>>,
  { isNavigator = false } = {},
): ComponentType {
  const Screen = lazy(async () => ({ default: (await load())[name] as ComponentType }));
  return function LazyScreen() {
    return (
      <Suspense fallback={<Loading />}>
        <Screen />
        {!isNavigator && <ReportFirstScreen />}
      </Suspense>
    );
  };
}
