import { Children, type ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';

import { useTheme } from '@/theme/useTheme';

/** From here on two labels hardly share the width of a phone. */
const LARGE_TEXT = 1.3;

interface ButtonRowProps {
  /** A long label gets more of the row than a short one. */
  fitsLabels?: boolean;
  children: ReactNode;
}

/** Buttons of one width side by side or, for those who read large text, below each other. Give them `fullWidth`. */
export function ButtonRow({ fitsLabels = false, children }: ButtonRowProps) {
  const { spacing } = useTheme().theme;
  const isStacked = useWindowDimensions().fontScale > LARGE_TEXT;
  return (
    <View style={[styles.row, isStacked && styles.stacked, { gap: spacing.sm }]}>
      {Children.map(
        children,
        (button) =>
          button && (
            <View style={!isStacked && (fitsLabels ? styles.fitting : styles.part)}>{button}</View>
          ),
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignSelf: 'stretch' },
  stacked: { flexDirection: 'column' },
  part: { flex: 1 },
  fitting: { flexGrow: 1, flexShrink: 1 },
});
