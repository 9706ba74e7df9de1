/** The width of a bold character in common fonts, relative to the font size; rather too large than too small. */
function characterWidth(character: string): number {
  if (/[ijlI.,:;'’! ]/.test(character)) return 0.32;
  if (/[frtJ()-]/.test(character)) return 0.42;
  if (/[csz]/.test(character)) return 0.52;
  if (/[a-z]/.test(character)) return /[mw]/.test(character) ? 0.96 : 0.6;
  if (/\p{Nd}/u.test(character)) return 0.68;
  if (/[A-Z]/.test(character)) return /[MW]/.test(character) ? 0.96 : 0.74;
  return character < '\u0500' ? 0.7 : 1;
}

const textWidth = (text: string): number =>
  [...text].reduce((sum, character) => sum + characterWidth(character), 0);

/** The largest font size at which the text, or each of several, fits on one line. `sizes` must be in descending order. */
export const largestFittingSize = (
  texts: string | readonly string[],
  sizes: readonly number[],
  width: number,
): number | undefined =>
  sizes.find((size) => [texts].flat().every((text) => textWidth(text) * size <= width));

/** The number of lines that the text needs; infinite if a word doesn't fit. The width is relative to the font size. */
export function countLines(text: string, width: number): number {
  let lines = 1;
  let used = 0;
  for (const word of text.split(' ')) {
    const length = textWidth(word);
    if (length > width) return Infinity;
    if (used + length > width) {
      lines++;
      used = 0;
    }
    used += length + characterWidth(' ');
  }
  return lines;
}

export const longestWord = (text: string): string =>
  text.split(' ').reduce((longest, word) => (word.length > longest.length ? word : longest), '');
