import type { ComponentType } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { lazyComponent } from '@/components/ui/lazyComponent';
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

/**
 * A screen whose code is loaded after the start, or when it is first opened, so that the app starts faster. Use
 * `isNavigator` for navigators: they don't count as the first rendered screen, as the screen inside may still be loading.
 */
export const lazyScreen = <Name extends string>(
  name: Name,
  importCode: () => Promise<Record<Name, ComponentType>>,
  { isNavigator = false } = {},
) =>
  lazyComponent(name, importCode, {
    Fallback: Loading,
    onRendered: isNavigator ? undefined : () => firstScreen.markRendered(),
  });
