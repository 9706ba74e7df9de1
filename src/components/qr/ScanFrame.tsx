import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';

import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

interface ScanFrameProps {
  /** The size of the square. It gets smaller on a low screen, to leave space for the texts. */
  side: number;
  above?: ReactNode;
  /** Shown inside the square. */
  inside?: ReactNode;
  /** Shown below the square. */
  children?: ReactNode;
}

/** Dims the camera picture except for a square, in which the user should place the code. */
export function ScanFrame({ side: wanted, above, inside, children }: ScanFrameProps) {
  const styles = useThemedStyles(createStyles);
  const side = Math.min(wanted, 0.35 * useWindowDimensions().height);
  return (
    <View style={styles.frame}>
      <View style={[styles.dim, styles.above]}>{above}</View>
      <View style={styles.middle}>
        <View style={[styles.dim, styles.fill]} />
        <View style={{ width: side, height: side }}>
          {inside}
          <View style={[styles.corner, styles.top, styles.left]} />
          <View style={[styles.corner, styles.top, styles.right]} />
          <View style={[styles.corner, styles.bottom, styles.left]} />
          <View style={[styles.corner, styles.bottom, styles.right]} />
        </View>
        <View style={[styles.dim, styles.fill]} />
      </View>
      <ScrollView style={styles.dim} contentContainerStyle={styles.below}>
        {children}
      </ScrollView>
    </View>
  );
}

const createStyles = ({ colors, spacing }: Theme) =>
  StyleSheet.create({
    frame: { ...StyleSheet.absoluteFill },
    dim: { backgroundColor: 'rgba(0, 0, 0, 0.6)' },
    fill: { flex: 1 },
    above: {
      flexGrow: 1,
      alignItems: 'center',
      justifyContent: 'flex-end',
      paddingHorizontal: spacing.md,
    },
    middle: { flexDirection: 'row' },
    below: { flexGrow: 1, alignItems: 'center', gap: spacing.sm, padding: spacing.md },
    corner: {
      position: 'absolute',
      width: spacing.lg,
      height: spacing.lg,
      borderColor: colors.primary,
    },
    top: { top: 0, borderTopWidth: 4 },
    bottom: { bottom: 0, borderBottomWidth: 4 },
    left: { left: 0, borderLeftWidth: 4 },
    right: { right: 0, borderRightWidth: 4 },
  });
