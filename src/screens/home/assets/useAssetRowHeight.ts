/*
 * Computes the height of an asset row from the theme's tokens, with the font scale limited to
 * MAX_LABEL_SCALE.
 */
import { useFontScale } from '@/components/hooks/useFontScale';
import { MAX_LABEL_SCALE, spacing, typography } from '@/theme/tokens';

export const rowPadding = spacing.sm;

/** The height of three lines of text. */
export const useAssetRowHeight = (): number =>
  2 * rowPadding +
  useFontScale(MAX_LABEL_SCALE) *
    (typography.body.lineHeight + 2 * typography.bodySmall.lineHeight);
