import { spacing, typography } from '@/theme/tokens';

export const rowPadding = spacing.sm;

/** Three lines of text, which grow with the text size that the user has set on the phone. */
export const assetRowHeight = (fontScale: number): number =>
  2 * rowPadding + fontScale * (typography.body.lineHeight + 2 * typography.bodySmall.lineHeight);
