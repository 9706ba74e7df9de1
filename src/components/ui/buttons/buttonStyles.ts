import type { ViewStyle } from 'react-native';
import type { Gradient, Theme } from '@/theme/theme';

export type ButtonVariant = 'primary' | 'secondary' | 'ghost' | 'danger' | 'ghostDanger';
export type ButtonSize = 'sm' | 'md' | 'lg';

/** The space between icon and label. */
export const ICON_GAP = 8;
export const LETTER_SPACING = 0.3;

interface ButtonColors {
  fill: Gradient;
  /** Colour of label, icon and spinner. */
  label: string;
  border: ViewStyle;
  glow: string;
}

const plain = (color: string): Gradient => [color, color];

export function buttonColors(
  { colors, gradients, mode }: Theme,
  variant: ButtonVariant,
): ButtonColors {
  const dark = mode === 'dark';
  switch (variant) {
    case 'secondary':
      return {
        fill: plain(dark ? 'rgba(255, 255, 255, 0.1)' : 'rgba(255, 255, 255, 0.2)'),
        label: colors.text,
        border: {
          borderWidth: 1,
          borderColor: dark ? 'rgba(255, 255, 255, 0.2)' : 'rgba(0, 0, 0, 0.1)',
        },
        glow: colors.glowPrimary,
      };
    case 'ghost':
      return {
        fill: plain('transparent'),
        label: colors.primary,
        border: { borderWidth: 1.5, borderColor: colors.primary },
        glow: colors.glowPrimary,
      };
    case 'ghostDanger':
      return {
        fill: plain('transparent'),
        label: colors.error,
        border: { borderWidth: 1.5, borderColor: colors.error },
        glow: colors.glowError,
      };
    case 'danger':
      return {
        fill: gradients.danger,
        label: '#FFFFFF',
        border: {},
        glow: colors.glowError,
      };
    default:
      return {
        fill: gradients.primary,
        label: colors.buttonText,
        border: {},
        glow: colors.glowPrimary,
      };
  }
}

export function buttonSize({ spacing, borderRadius }: Theme, size: ButtonSize) {
  switch (size) {
    case 'sm':
      return {
        height: 36,
        padding: spacing.md,
        fontSize: 14,
        iconSize: 16,
        borderRadius: borderRadius.md,
      };
    case 'lg':
      return {
        height: 56,
        padding: spacing.xl,
        fontSize: 17,
        iconSize: 22,
        borderRadius: borderRadius.xl,
      };
    default:
      return {
        height: 48,
        padding: spacing.lg,
        fontSize: 16,
        iconSize: 20,
        borderRadius: borderRadius.lg,
      };
  }
}
