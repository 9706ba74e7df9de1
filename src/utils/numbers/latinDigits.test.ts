/*
 * Checks Arabic, Persian and Devanagari digits; a comma and letters stay.
 */
import { toLatinDigits } from './latinDigits';

test.each([
  ['٠١٢٣٤٥٦٧٨٩', '0123456789'],
  ['۰۱۲۳۴۵۶۷۸۹', '0123456789'],
  ['०१२३४५६७८९', '0123456789'],
  ['١٢٫٥', '12.5'],
  ['1,5 x', '1,5 x'],
])('"%s" is "%s"', (text, latin) => expect(toLatinDigits(text)).toBe(latin));
