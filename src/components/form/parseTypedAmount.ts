import { decimalSeparator } from '@/platform/input/keypad';
import { toBaseUnits } from '@/utils/numbers/decimalAmount';
import {
  formatExactAmount,
  separatesThousands,
  userDecimalSeparator,
} from '@/utils/numbers/formatting';
import { toLatinDigits } from '@/utils/numbers/latinDigits';

/** If three digits follow the only separator, that may be a decimal or a thousands separator. */
const LIKE_THOUSANDS = /^[1-9]\d*([.,])\d{3}$/;

/**
 * Accepts the decimal separators of the phone's number pad and of the chosen number format, and amounts that were copied
 * from the wallet. Returns base units, or undefined if the text is not a valid amount or is ambiguous.
 */
export const parseTypedAmount = (text: string, decimals: number): bigint | undefined =>
  isAmbiguous(text)
    ? undefined
    : (toBaseUnits(text, decimals, decimalSeparator()) ??
      toBaseUnits(text, decimals, userDecimalSeparator()) ??
      parseWrittenAmount(text, decimals));

/**
 * Reads an amount with thousands separators, such as "1.000,5". They are only accepted where the wallet itself writes
 * them, so nothing is guessed.
 */
function parseWrittenAmount(text: string, decimals: number): bigint | undefined {
  const parts = asTyped(text).split(asTyped(userDecimalSeparator()));
  const [whole = '', fraction = ''] = parts;
  const digits = whole.replace(/\D/g, '');
  const isWritten =
    digits !== '' && parts.length < 3 && asTyped(formatExactAmount(BigInt(digits), 0)) === whole;
  return isWritten ? toBaseUnits(`${digits}.${fraction}`, decimals) : undefined;
}

/** Amount fields contain Latin digits, and the clipboard may replace special spaces by normal ones. */
const asTyped = (written: string) => toLatinDigits(written).replace(/\s/g, ' ').trim();

/** The error message for a text that `parseTypedAmount` doesn't accept. */
export function explainInvalidAmount(text: string): string {
  const typed = text.trim();
  if (LIKE_THOUSANDS.test(typed)) {
    const [whole = '', fraction = ''] = typed.split(/[.,]/);
    return `This can mean ${whole}${fraction} or ${asDecimal(whole, fraction)}. Please write one of them.`;
  }
  // A point is always accepted as the decimal separator
  if (/^\d*,\d*$/.test(typed)) return 'Please write a point instead of the comma';
  return 'Please enter a valid amount';
}

/** If the number format writes "1.234.567,78", then "1.500" can mean 1500 or 1.5. */
function isAmbiguous(text: string): boolean {
  const [, separator] = LIKE_THOUSANDS.exec(text.trim()) ?? [];
  return separator !== undefined && separatesThousands(separator);
}

/**
 * Writes the number in the user's format. If the number pad lacks its decimal separator, the user will type the other
 * one. If that would be ambiguous again, a zero is added.
 */
function asDecimal(whole: string, fraction: string): string {
  const digits = fraction.replace(/0+$/, '').padEnd(1, '0');
  const separator = userDecimalSeparator();
  const written = whole + separator + digits;
  const isClear = separator === decimalSeparator() ? !isAmbiguous(written) : digits.length < 3;
  return isClear ? written : `${written}0`;
}
