const isDigit = (code: number): boolean => /^\p{Nd}$/u.test(String.fromCodePoint(code));

/** Replaces the digits of all scripts by 0 to 9, and the Arabic decimal separator by a point. */
export const toLatinDigits = (text: string): string =>
  text.replace(/\p{Nd}/gu, toLatinDigit).replace('٫', '.');

/** In every script, the ten digits follow each other from 0 to 9. */
function toLatinDigit(digit: string): string {
  const code = digit.codePointAt(0)!;
  let zero = code;
  while (isDigit(zero - 1)) zero--;
  return String((code - zero) % 10); // some scripts have several sets of digits in a row
}
