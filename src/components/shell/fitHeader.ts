import { largestFittingSize, longestWord } from '@/theme/fittingSize';
import { spacing, typography } from '@/theme/tokens';

/** The largest text size that applies to titles. */
export const MAX_FONT_SCALE = 1.3;

/** The width and height of the back button. */
export const BACK_BUTTON = 36;
/** The widths of the account selector's picture with its arrow, and of its name. */
export const ACCOUNT_WIDTH = { picture: 66, name: 90 };

/** The font sizes of titles, each with the scaled width of the window from which it is the usual one. */
const usualSizes = [
  { size: typography.heading2.fontSize, from: 339 },
  { size: 20, from: 290 },
  { size: 17, from: 0 },
];
const twoLines = [17, 15, 13];

interface HeaderParts {
  title: string;
  hasBackButton: boolean;
  hasAccount: boolean;
  /** The width of `rightAction`. */
  actionWidth: number;
}

/**
 * Finds the font size of the title, and whether the account's name fits beside it. All titles on a phone have the same
 * size, except for those that are too long for it.
 */
export function fitHeader(
  { title, hasBackButton, hasAccount, actionWidth }: HeaderParts,
  window: { width: number; fontScale: number },
) {
  const widths = [
    hasBackButton ? BACK_BUTTON : 0,
    hasAccount ? ACCOUNT_WIDTH.picture : 0,
    actionWidth,
  ];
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
  const nameWidth = hasAccount ? ACCOUNT_WIDTH.name : Infinity;
  return { fontSize, showsName: !!largestFittingSize(title, [fontSize], textWidth - nameWidth) };
}
