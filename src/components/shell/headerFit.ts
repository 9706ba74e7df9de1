import { largestFittingSize, longestWord } from '@/theme/fittingSize';
import { spacing, typography } from '@/theme/tokens';

/** Titles grow with the user's text size only this far. */
export const LARGEST_SCALE = 1.3;

const BACK_BUTTON = 36;
/** Of the account beside the title: its picture with an arrow, and its name. */
export const ACCOUNT = { picture: 66, name: 90 };

const oneLine = [typography.heading2.fontSize, 20, 17];
const twoLines = [17, 15, 13];

interface HeaderParts {
  title: string;
  hasBackButton: boolean;
  hasAccount: boolean;
  /** Of what else stands at the right. */
  actionWidth: number;
}

/** How large the title can be, and whether there is room for the account's name beside it. */
export function headerFit(
  { title, hasBackButton, hasAccount, actionWidth }: HeaderParts,
  window: { width: number; fontScale: number },
) {
  const beside = [hasBackButton ? BACK_BUTTON : 0, hasAccount ? ACCOUNT.picture : 0, actionWidth];
  const taken = beside.reduce((sum, width) => sum + (width && width + spacing.sm), 2 * spacing.md);
  const room = (window.width - taken) / Math.min(window.fontScale, LARGEST_SCALE);

  const besideName = hasAccount && largestFittingSize(title, oneLine, room - ACCOUNT.name);
  if (besideName) return { fontSize: besideName, showsName: true };
  const fontSize =
    largestFittingSize(title, oneLine, room) ??
    largestFittingSize(longestWord(title), twoLines, room);
  return { fontSize: fontSize ?? twoLines.at(-1)!, showsName: false };
}
