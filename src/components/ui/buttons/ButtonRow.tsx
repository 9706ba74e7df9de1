import { Children, cloneElement, isValidElement, type ReactElement, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { NARROW, useScaledWidth } from '@/components/hooks/useScaledWidth';
import { useTheme } from '@/theme/useTheme';
import { GlassButton, type GlassButtonProps } from './GlassButton';
import { useLabelLines } from './useLabelLines';

/** The scaled width from which three single words fit side by side. */
const MIN_WIDTH_FOR_SHORT_LABELS = 240;

export interface ButtonRowProps {
  /** The width of each button depends on its label. Otherwise all have the same width. */
  fitsLabels?: boolean;
  /** For other children than `GlassButton`: their labels are single words. */
  hasShortLabels?: boolean;
  /** If there is enough room, the last button is twice as wide as the others. This is also so if it saves a second line. */
  hasWideEnd?: boolean;
  children: ReactNode;
}

/**
 * Buttons side by side or, if their labels don't fit, below each other. Their icons are left out before a label needs a
 * second line. Give the buttons `fullWidth`.
 */
export function ButtonRow({
  fitsLabels = false,
  hasShortLabels = false,
  hasWideEnd = false,
  children,
}: ButtonRowProps) {
  const { spacing } = useTheme().theme;
  const scaledWidth = useScaledWidth();
  const isTooNarrow = scaledWidth < (hasShortLabels ? MIN_WIDTH_FOR_SHORT_LABELS : NARROW);
  const labelLines = useLabelLines();
  const buttons = Children.toArray(children);
  const count = buttons.length;
  const countLines = (button: ReactNode, share: number, hasIcon = false) =>
    isButton(button)
      ? labelLines({ ...button.props, icon: hasIcon ? button.props.icon : undefined }, share)
      : isTooNarrow
        ? Infinity
        : 1;

  const wideShare = 2 / (count + 1);
  const savesLine =
    !fitsLabels &&
    countLines(buttons.at(-1), 1 / count) > 1 &&
    countLines(buttons.at(-1), wideShare) === 1;
  const endsWide =
    (hasWideEnd || savesLine) &&
    buttons.slice(0, -1).every((button) => countLines(button, wideShare / 2) === 1);
  const shares = buttons.map((_, i) =>
    endsWide ? wideShare / (i === count - 1 ? 1 : 2) : 1 / count,
  );
  const isStacked = buttons.some((button, i) => countLines(button, shares[i]!) > 2);
  const hasIcons =
    isStacked || buttons.every((button, i) => countLines(button, shares[i]!, true) === 1);
  return (
    <View style={[styles.row, isStacked && styles.stacked, { gap: spacing.sm }]}>
      {buttons.map((button, i) => (
        <View
          key={isValidElement(button) ? button.key : i}
          style={
            !isStacked && [
              fitsLabels ? styles.flexible : styles.equal,
              endsWide && i === count - 1 && styles.wide,
            ]
          }
        >
          {isButton(button) ? fitIntoRow(button, hasIcons) : button}
        </View>
      ))}
    </View>
  );
}

const isButton = (child: ReactNode): child is ReactElement<GlassButtonProps> =>
  isValidElement(child) && child.type === GlassButton;

/** If the label of one button has two lines, the other buttons get the same height. */
const fitIntoRow = (button: ReactElement<GlassButtonProps>, hasIcon: boolean) =>
  cloneElement(button, {
    style: [button.props.style, styles.fullHeight],
    icon: hasIcon ? button.props.icon : undefined,
  });

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignSelf: 'stretch' },
  stacked: { flexDirection: 'column' },
  equal: { flex: 1 },
  wide: { flex: 2 },
  fullHeight: { flexGrow: 1 },
  flexible: { flexGrow: 1, flexShrink: 1 },
});
