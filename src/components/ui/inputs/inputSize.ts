/*
 * Maps a size name to the measurements of an input. Corner radius and padding come from the theme,
 * the rest are fixed numbers.
 */
import type { Theme } from '@/theme/theme';

export type InputSize = 'sm' | 'md' | 'lg';

export function inputSize({ spacing, borderRadius }: Theme, size: InputSize) {
  switch (size) {
    case 'sm':
      return {
        height: 40,
        fontSize: 14,
        labelSize: 12,
        iconSize: 18,
        borderRadius: borderRadius.md,
        padding: spacing.md,
      };
    case 'lg':
      return {
        height: 56,
        fontSize: 17,
        labelSize: 14,
        iconSize: 24,
        borderRadius: borderRadius.xl,
        padding: spacing.lg,
      };
    // Handles `md`, which has no case of its own. It shares its padding with `sm`.
    default:
      return {
        height: 48,
        fontSize: 16,
        labelSize: 13,
        iconSize: 20,
        borderRadius: borderRadius.lg,
        padding: spacing.md,
      };
  }
}

/**
 * Inferred, so a measurement added above is included here too.
 */
export type InputSizes = ReturnType<typeof inputSize>;
