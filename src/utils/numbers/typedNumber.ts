import { userDecimalSeparator } from './formatting';
import { toLatinDigits } from './latinDigits';

/** For the field of a small number, such as a percentage: with the user's own decimal separator. */
export const toTypedNumber = (value: number): string =>
  String(value).replace('.', userDecimalSeparator());

/**
 * Reads the number at the beginning of the text, or NaN. A point and a comma are both decimal separators, as a number
 * pad may have only one of them. Any separators before the last one separate thousands.
 */
export const parseTypedNumber = (text: string): number =>
  Number.parseFloat(
    toLatinDigits(text)
      .replace(/[.,](?=.*[.,])/g, '')
      .replace(',', '.'),
  );
