/** The width of a bold letter in the widest common font, relative to the font size. */
const LETTER_WIDTH = 0.66;

/** The largest font size at which the text fits on one line. `sizes` must be in descending order. */
export const largestFittingSize = (
  { length }: string,
  sizes: readonly number[],
  width: number,
): number | undefined => sizes.find((size) => length * LETTER_WIDTH * size <= width);

export const longestWord = (text: string): string =>
  text.split(' ').reduce((longest, word) => (word.length > longest.length ? word : longest), '');
