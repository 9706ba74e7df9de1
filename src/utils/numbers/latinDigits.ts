/** The Unicode code points of the Arabic, Persian and Hindi zero. The other digits follow each. */
const ZEROS = [0x0660, 0x06f0, 0x0966];

/** Replaces Arabic, Persian and Hindi digits by 0 to 9, and the Arabic decimal separator by a point. */
export const toLatinDigits = (text: string): string =>
  text.replace(/[٠-٩۰-۹०-९]/g, toLatinDigit).replace('٫', '.');

function toLatinDigit(digit: string): string {
  const code = digit.charCodeAt(0);
  return String(code - ZEROS.findLast((zero) => zero <= code)!);
}
