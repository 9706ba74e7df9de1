import { largestFittingSize, longestWord } from '@/theme/fittingSize';
import { spacing, typography } from '@/theme/tokens';

/** The largest text size that applies to titles. */
export const MAX_FONT_SCALE = 1.3;

const BACK_BUTTON = 36;
/** The widths of the account selector's picture with its arrow, and of its name. */
export const ACCOUNT_WIDTH = { picture: 66, name: 90 };

const oneLine = [typography.heading2.fontSize, 20, 17];
const twoLines = [17, 15, 13];

interface HeaderParts {
  title: string;
  hasBackButton: boolean;
  hasAccount: boolean;
  /** The width of `rightAction`. */
  actionWidth: number;
}

/** Finds the font size of the title, and whether the account's name fits beside it. */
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
  const textWidth = (window.width - usedWidth) / Math.min(window.fontScale, MAX_FONT_SCALE);

  const sizeBesideName =
    hasAccount && largestFittingSize(title, oneLine, textWidth - ACCOUNT_WIDTH.name);
  if (sizeBesideName) return { fontSize: sizeBesideName, showsName: true };
  const fontSize =
    largestFittingSize(title, oneLine, textWidth) ??
    largestFittingSize(longestWord(title), twoLines, textWidth);
  return { fontSize: fontSize ?? twoLines.at(-1)!, showsName: false };
}
