import { useScaledWidth } from '@/components/hooks/useScaledWidth';
import { typography } from '@/theme/tokens';

/** The width of the widest word, "mushroom", relative to the font size. */
const WIDEST_WORD = 5.4;
const MARGINS = 92;
const NUMBER_AND_MARK = 34;
const FULL_SIZE = typography.body.fontSize;
const MIN_SIZE = 10;

/** The width and the font size of the fields for a recovery phrase, so that no word is cut off. */
export function useSlotLayout() {
  const sizeInHalf = (useScaledWidth(MARGINS) / 2 - NUMBER_AND_MARK) / WIDEST_WORD;
  return sizeInHalf < MIN_SIZE
    ? ({ width: '100%', fontSize: FULL_SIZE } as const)
    : ({ width: '50%', fontSize: Math.min(sizeInHalf, FULL_SIZE) } as const);
}
