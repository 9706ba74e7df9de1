import { decimalSeparator } from '@/platform/input/keypad';
import { toBaseUnits } from '@/utils/numbers/decimalAmount';
import { userDecimalSeparator, userGroupSeparator } from '@/utils/numbers/formatting';

/** With three digits after its only sign, a number may mean thousands. */
const LIKE_THOUSANDS = /^[1-9]\d*([.,])\d{3}$/;

/** The base units of an amount as the number pad or the chosen format writes it; nothing when it is none. */
export const parseTypedAmount = (text: string, decimals: number): bigint | undefined =>
  isAmbiguous(text)
    ? undefined
    : (toBaseUnits(text, decimals, decimalSeparator()) ??
      toBaseUnits(text, decimals, userDecimalSeparator()));

/** What to say of a text that is no amount. */
export function explainInvalidAmount(text: string): string {
  const typed = text.trim();
  if (LIKE_THOUSANDS.test(typed)) {
    const [whole = '', fraction = ''] = typed.split(/[.,]/);
    return `This can mean ${whole}${fraction} or ${asDecimal(whole, fraction)}. Please write one of them.`;
  }
  // A point always separates decimals
  if (/^\d*,\d*$/.test(typed)) return 'Please write a point instead of the comma';
  return 'Please enter a valid amount';
}

/** To whoever reads "1.234.567,78" as more than a million, "1.500" is fifteen hundred as well as one and a half. */
function isAmbiguous(text: string): boolean {
  const [, separator] = LIKE_THOUSANDS.exec(text.trim()) ?? [];
  return separator !== undefined && separator === userGroupSeparator();
}

/** Where the number pad lacks the sign of the chosen format, one more digit makes the other one clear. */
function asDecimal(whole: string, fraction: string): string {
  const digits = fraction.replace(/0+$/, '').padEnd(1, '0');
  const separator = decimalSeparator();
  const isClear = separator === userDecimalSeparator() || digits.length < 3;
  return whole + separator + (isClear ? digits : `${digits}0`);
}
