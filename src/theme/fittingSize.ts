/** Of a bold letter in the widest common font, as a part of the font size. */
const LETTER = 0.66;

/** The largest of these font sizes, given from the largest down, at which a text stays on one line. */
export const fittingSize = (
  { length }: string,
  sizes: readonly number[],
  width: number,
): number | undefined => sizes.find((size) => length * LETTER * size <= width);

export const longestWord = (text: string): string =>
  text.split(' ').reduce((longest, word) => (word.length > longest.length ? word : longest), '');
