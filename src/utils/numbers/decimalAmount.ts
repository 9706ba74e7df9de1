import { formatExactAmount, separatesThousands, userDecimalSeparator } from './formatting';

/**
 * Converts an amount typed in whole tokens to base units, without rounding errors. Digits beyond the token's decimals
 * are dropped. Undefined unless the whole text is a plain decimal number: reading "1,000" as 1 would be a costly
 * mistake.
 *
 * A point is always accepted as the decimal separator, `separator` (that of the phone's number pad) as well.
 */
export function toBaseUnits(text: string, decimals: number, separator = '.'): bigint | undefined {
  const typed = text.trim();
  const plain = typed.includes('.') ? typed : typed.replace(separator, '.');
  const [, whole = '', fraction = ''] = /^(\d*)(?:\.(\d*))?$/.exec(plain) ?? [];
  if (!whole && !fraction) return undefined;
  return BigInt(whole + fraction.slice(0, decimals).padEnd(decimals, '0'));
}

/** In whole tokens with all digits and a point, such as "1.05". */
export function toDecimalText(baseUnits: bigint, decimals: number): string {
  const digits = baseUnits.toString().padStart(decimals + 1, '0');
  const whole = digits.slice(0, digits.length - decimals);
  const fraction = digits.slice(digits.length - decimals).replace(/0+$/, '');
  return fraction ? `${whole}.${fraction}` : whole;
}

/**
 * For an amount field: with the user's own decimal separator, as somebody would type it. Where that also separates the
 * thousands of prices, as in English in Germany, a zero tells "1,2340" from 1234.
 */
export function toTypedText(baseUnits: bigint, decimals: number): string {
  const text = toDecimalText(baseUnits, decimals);
  const separator = userDecimalSeparator();
  const isUnclear = /\.\d{3}$/.test(text) && separatesThousands(separator);
  return text.replace('.', separator) + (isUnclear ? '0' : '');
}

/** Writes a text like "1234.5" in the user's number format, with all its digits. */
export function formatDecimalText(text: string): string {
  const decimals = Math.max(text.split('.')[1]?.length ?? 0, 2);
  const amount = toBaseUnits(text, decimals);
  return amount === undefined ? text : formatExactAmount(amount, decimals);
}

/** A token's contract can return any value. The standard limits decimals to one byte. */
export const isValidDecimals = (value: unknown): value is number =>
  typeof value === 'number' && Number.isInteger(value) && value >= 0 && value <= 255;
