/** Where the zeros of Arabic, Persian and Hindi stand in Unicode; their other digits follow. */
const ZEROS = [0x0660, 0x06f0, 0x0966];

/** The text with the digits that we reckon with, and a point where an Arabic one separates decimals. */
export const latinDigits = (text: string): string =>
  text.replace(/[٠-٩۰-۹०-९]/g, latinDigit).replace('٫', '.');

function latinDigit(digit: string): string {
  const code = digit.charCodeAt(0);
  return String(code - ZEROS.findLast((zero) => zero <= code)!);
}
