import { Children, cloneElement, isValidElement, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { NARROW, useScaledWidth } from '@/components/hooks/useScaledWidth';
import { useTheme } from '@/theme/useTheme';
import { GlassButton, type GlassButtonProps } from './GlassButton';

/** The scaled width from which three short labels fit side by side. */
const MIN_WIDTH_FOR_SHORT_LABELS = 240;
/** The scaled width from which a third of the row has room for a short label with an icon. */
const MIN_WIDTH_FOR_WIDE_END = 350;

export interface ButtonRowProps {
  /** The width of each button depends on its label. Otherwise all have the same width. */
  fitsLabels?: boolean;
  /** The labels are single words. */
  hasShortLabels?: boolean;
  /** If there is enough room, the last button is twice as wide as the others. */
  hasWideEnd?: boolean;
  children: ReactNode;
}

/** Buttons side by side or, for large text, below each other. Give the buttons `fullWidth`. */
export function ButtonRow({
  fitsLabels = false,
  hasShortLabels = false,
  hasWideEnd = false,
  children,
}: ButtonRowProps) {
  const { spacing } = useTheme().theme;
  const width = useScaledWidth();
  const isStacked = width < (hasShortLabels ? MIN_WIDTH_FOR_SHORT_LABELS : NARROW);
  const wideIndex =
    hasWideEnd && width >= MIN_WIDTH_FOR_WIDE_END ? Children.count(children) - 1 : undefined;
  return (
    <View style={[styles.row, isStacked && styles.stacked, { gap: spacing.sm }]}>
      {Children.map(
        children,
        (button, i) =>
          button && (
            <View
              style={
                !isStacked && [
                  fitsLabels ? styles.flexible : styles.equal,
                  i === wideIndex && styles.wide,
                ]
              }
            >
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
  wide: { flex: 2 },
  fullHeight: { flexGrow: 1 },
  flexible: { flexGrow: 1, flexShrink: 1 },
});
