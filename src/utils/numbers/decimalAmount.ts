import { chosenSeparator } from './formatting';

/**
 * The base units that an amount typed in whole tokens stands for, exactly. Digits beyond the token's
 * decimals are dropped. Nothing when any part of the text is not part of a plain decimal number: half
 * of "1,000" would be a thousandth of what was meant.
 *
 * A point always separates decimals; `separator` is what the phone's number pad offers in its place.
 */
export function toBaseUnits(text: string, decimals: number, separator = '.'): bigint | undefined {
  const typed = text.trim();
  const plain = typed.includes('.') ? typed : typed.replace(separator, '.');
  const [, whole = '', fraction = ''] = /^(\d*)(?:\.(\d*))?$/.exec(plain) ?? [];
  if (!whole && !fraction) return undefined;
  return BigInt(whole + fraction.slice(0, decimals).padEnd(decimals, '0'));
}

/** The amount in whole tokens with all its digits, and a point: "1.05". */
export function toDecimalText(baseUnits: bigint, decimals: number): string {
  const digits = baseUnits.toString().padStart(decimals + 1, '0');
  const whole = digits.slice(0, digits.length - decimals);
  const fraction = digits.slice(digits.length - decimals).replace(/0+$/, '');
  return fraction ? `${whole}.${fraction}` : whole;
}

/** The same as the user would type it. */
export const toTypedText = (baseUnits: bigint, decimals: number): string =>
  asTyped(toDecimalText(baseUnits, decimals));

/** For what travels with a point: to a German "1.005" is more than a thousand. */
export const asTyped = (decimalText: string): string => decimalText.replace('.', chosenSeparator());

/** Anybody can make a token, and have it say anything. The standard gives its decimals one byte. */
export const isDecimals = (value: unknown): value is number =>
  typeof value === 'number' && Number.isInteger(value) && value >= 0 && value <= 255;
