import { Children, cloneElement, isValidElement, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { NARROW, useScaledWidth } from '@/components/hooks/useScaledWidth';
import { useTheme } from '@/theme/useTheme';
import { GlassButton, type GlassButtonProps } from './GlassButton';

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
            <View style={!isStacked && (fitsLabels ? styles.fitting : styles.part)}>
              {asHighAsRow(button)}
            </View>
          ),
      )}
    </View>
  );
}

/** Where one button's label has two lines, the others are no smaller. */
const asHighAsRow = (button: ReactNode) =>
  isValidElement<GlassButtonProps>(button) && button.type === GlassButton
    ? cloneElement(button, { style: [button.props.style, styles.filling] })
    : button;

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignSelf: 'stretch' },
  stacked: { flexDirection: 'column' },
  part: { flex: 1 },
  filling: { flexGrow: 1 },
  fitting: { flexGrow: 1, flexShrink: 1 },
});
