import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

/** Keeps its content mounted while something covers it, but hides it from the keyboard and screen readers. */
export function InertView({ isCovered, children }: { isCovered: boolean; children: ReactNode }) {
  const webOnly = { inert: isCovered };
  return (
    <View
      // If Android flattened this view while it is uncovered, opening a sheet would detach the native navigator
      collapsable={false}
      style={styles.fill}
      aria-hidden={isCovered}
      importantForAccessibility={isCovered ? 'no-hide-descendants' : 'auto'}
      {...webOnly}
    >
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
