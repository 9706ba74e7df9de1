import { Children, cloneElement, isValidElement, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { NARROW, useScaledWidth } from '@/components/hooks/useScaledWidth';
import { useTheme } from '@/theme/useTheme';
import { GlassButton, type GlassButtonProps } from './GlassButton';

/** The scaled width from which three short labels fit side by side. */
const MIN_WIDTH_FOR_SHORT_LABELS = 240;

interface ButtonRowProps {
  /** The width of each button depends on its label. Otherwise all have the same width. */
  fitsLabels?: boolean;
  /** The labels are single words. */
  hasShortLabels?: boolean;
  children: ReactNode;
}

/** Buttons side by side or, for large text, below each other. Give the buttons `fullWidth`. */
export function ButtonRow({
  fitsLabels = false,
  hasShortLabels = false,
  children,
}: ButtonRowProps) {
  const { spacing } = useTheme().theme;
  const isStacked = useScaledWidth() < (hasShortLabels ? MIN_WIDTH_FOR_SHORT_LABELS : NARROW);
  return (
    <View style={[styles.row, isStacked && styles.stacked, { gap: spacing.sm }]}>
      {Children.map(
        children,
        (button) =>
          button && (
            <View style={!isStacked && (fitsLabels ? styles.flexible : styles.equal)}>
              {fillRowHeight(button)}
            </View>
          ),
      )}
    </View>
  );
}

/** If the label of one button has two lines, the other buttons get the same height. */
const fillRowHeight = (button: ReactNode) =>
  isValidElement<GlassButtonProps>(button) && button.type === GlassButton
    ? cloneElement(button, { style: [button.props.style, styles.fullHeight] })
    : button;

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignSelf: 'stretch' },
  stacked: { flexDirection: 'column' },
  equal: { flex: 1 },
  fullHeight: { flexGrow: 1 },
  flexible: { flexGrow: 1, flexShrink: 1 },
});
