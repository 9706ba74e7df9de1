import { Children, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { NARROW, useScaledWidth } from '@/components/hooks/useScaledWidth';
import { useTheme } from '@/theme/useTheme';

/** The least room for text in which three short words stand side by side. */
const SHORT_LABELS = 240;

interface ButtonRowProps {
  /** A long label gets more of the row than a short one. */
  fitsLabels?: boolean;
  /** Their labels are single words. */
  hasShortLabels?: boolean;
  children: ReactNode;
}

/** Buttons of one width side by side or, for those who read large text, below each other. Give them `fullWidth`. */
export function ButtonRow({
  fitsLabels = false,
  hasShortLabels = false,
  children,
}: ButtonRowProps) {
  const { spacing } = useTheme().theme;
  const isStacked = useScaledWidth() < (hasShortLabels ? SHORT_LABELS : NARROW);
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
  // Its button is as high as the highest of the row
  part: { flex: 1, flexDirection: 'row' },
  fitting: { flexGrow: 1, flexShrink: 1 },
});
