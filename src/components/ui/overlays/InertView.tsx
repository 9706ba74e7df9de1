import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

/** Stays as it is while something lies above it, but neither keyboard nor screen reader gets there. */
export function InertView({ isCovered, children }: { isCovered: boolean; children: ReactNode }) {
  const webOnly = { inert: isCovered };
  return (
    <View
      // Flattened while uncovered, it would detach the native navigator whenever a sheet opens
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
