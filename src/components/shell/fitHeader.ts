import { largestFittingSize, longestWord } from '@/theme/fittingSize';
import { MAX_FONT_SCALE, spacing, typography } from '@/theme/tokens';

/** The width and height of the back button. */
export const BACK_BUTTON = 36;
/** The widths of the account selector's picture, without and with an arrow, and of its name. */
export const ACCOUNT_WIDTH = { picture: 44, withArrow: 66, name: 90 };

/** The font sizes of titles, each with the scaled width of the window from which it is the usual one. */
const usualSizes = [
  { size: typography.heading2.fontSize, from: 339 },
  { size: 20, from: 290 },
  { size: 17, from: 0 },
];
const twoLines = [17, 15, 13];

interface HeaderParts {
  title: string;
  subtitle?: string;
  /** The account's name, if the wallet has several accounts. */
  accountName?: string;
  hasBackButton: boolean;
  /** The width of the account selector without its name; 0 if there is none. */
  accountWidth: number;
  /** The width of `rightAction`. */
  actionWidth: number;
}

/**
 * Finds the font size of the title, whether the account's name fits beside it, and whether the subtitle needs the whole
 * width. A name that doesn't fit, as on most phones, becomes the subtitle if there is no other. All titles on a phone have
 * the same size, except for those that are too long for it.
 */
export function fitHeader(
  { title, accountName, hasBackButton, accountWidth, actionWidth, ...parts }: HeaderParts,
  window: { width: number; fontScale: number },
) {
  const widths = [hasBackButton ? BACK_BUTTON : 0, accountWidth, actionWidth];
  const usedWidth = widths.reduce(
    (sum, width) => sum + (width && width + spacing.sm),
    2 * spacing.md,
  );
  const fontScale = Math.min(window.fontScale, MAX_FONT_SCALE);
  const textWidth = (window.width - usedWidth) / fontScale;
  const sizes = usualSizes
    .filter(({ from }) => window.width / fontScale >= from)
    .map(({ size }) => size);

  const fontSize =
    largestFittingSize(title, sizes, textWidth) ??
    largestFittingSize(longestWord(title), twoLines, textWidth) ??
    twoLines.at(-1)!;
  const nameWidth = accountWidth ? ACCOUNT_WIDTH.name : Infinity;
  const showsName = !!largestFittingSize(title, [fontSize], textWidth - nameWidth);
  const subtitle = parts.subtitle ?? (showsName ? undefined : accountName);
  return {
    fontSize,
    showsName,
    subtitle,
    isSubtitleBelow: !largestFittingSize(subtitle ?? '', [typography.caption.fontSize], textWidth),
  };
}
