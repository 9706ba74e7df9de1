import { type ReactNode, use } from 'react';
import { StyleSheet, View } from 'react-native';
import { IsCovered } from '@/components/hooks/IsCovered';

/** Keeps its content mounted while something covers it, but hides it from the keyboard and screen readers. */
export function InertView({ isCovered, children }: { isCovered: boolean; children: ReactNode }) {
  const webOnly = { inert: isCovered };
  const isOuterCovered = use(IsCovered);
  return (
    <View
      // If Android flattened this view while it is uncovered, opening a sheet would detach the native navigator
      collapsable={false}
      style={styles.fill}
      aria-hidden={isCovered}
      importantForAccessibility={isCovered ? 'no-hide-descendants' : 'auto'}
      {...webOnly}
    >
      <IsCovered value={isCovered || isOuterCovered}>{children}</IsCovered>
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
