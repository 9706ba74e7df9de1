import { MAX_LABEL_SCALE, spacing, typography } from '@/theme/tokens';

export const rowPadding = spacing.sm;

/** The height of three lines of text, which depends on the phone's text size. */
export const assetRowHeight = (fontScale: number): number =>
  2 * rowPadding +
  Math.min(fontScale, MAX_LABEL_SCALE) *
    (typography.body.lineHeight + 2 * typography.bodySmall.lineHeight);
