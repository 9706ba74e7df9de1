import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';

import { useFontScale } from '@/components/hooks/useFontScale';
import { useAppWidth } from '@/platform/views/AppFrame';
import { countLines } from '@/theme/fittingSize';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useTheme } from '@/theme/useTheme';
import {
  buttonColors,
  type ButtonSize,
  buttonSize,
  type ButtonVariant,
  ICON_GAP,
  LETTER_SPACING,
} from './buttonStyles';

interface Labelled {
  label?: string;
  icon?: string;
  size?: ButtonSize;
  variant?: ButtonVariant;
  labelStyle?: StyleProp<TextStyle>;
  /** On each side. Default: the padding at full width. */
  padding?: number;
}

/**
 * Returns a function that estimates the number of lines of a button's label, if the button has this share of a page's
 * width. It is infinite if a word doesn't fit.
 */
export function useLabelLines() {
  const { theme } = useTheme();
  const { xs, sm, md } = theme.spacing;
  const rowWidth = useAppWidth() - 2 * md;
  const fontScale = useFontScale(MAX_LABEL_SCALE);
  return (
    { label = '', icon, size = 'md', variant = 'primary', labelStyle, padding = xs }: Labelled,
    share = 1,
  ): number => {
    const { borderWidth = 0 } = buttonColors(theme, variant).border;
    const { iconSize, ...sizes } = buttonSize(theme, size);
    const fontSize = StyleSheet.flatten(labelStyle)?.fontSize ?? sizes.fontSize;
    const buttonWidth = (rowWidth + sm) * share - sm;
    const usedWidth =
      2 * (padding + borderWidth) +
      (icon ? iconSize + ICON_GAP : 0) +
      label.length * LETTER_SPACING;
    return countLines(label, (buttonWidth - usedWidth) / fontScale / fontSize);
  };
}
