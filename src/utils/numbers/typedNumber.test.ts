/*
 * Checks that a point and a comma are both read as the decimal mark, and that what a field shows
 * in each locale is read back unchanged.
 */
import { setLocaleSource } from './formatting';
import { parseTypedNumber, toTypedNumber } from './typedNumber';

test.each([
  ['15,5', 15.5],
  ['15.5', 15.5],
  ['1.000,5', 1000.5],
  ['1,000.5', 1000.5],
  ['0.01 tokens', 0.01],
  ['', NaN],
])('"%s" is %s', (text, number) => expect(parseTypedNumber(text)).toBe(number));

test.each([
  ['en-US', '1234.5'],
  ['de-DE', '1234,5'],
  ['ar-EG', '1234٫5'],
])('in %s, a field contains "%s", which is read as the same number', (locale, text) => {
  setLocaleSource(() => locale);
  expect(toTypedNumber(1234.5)).toBe(text);
  expect(parseTypedNumber(text)).toBe(1234.5);
});
