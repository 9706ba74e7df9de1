/*
 * Checks the way from typed text to base units and back. The tables pass the separator themselves
 * or need none; only the last test reads the user's number format, which it sets for the whole
 * module.
 */
import { formatDecimalText, toBaseUnits, toDecimalText, toTypedText } from './decimalAmount';
import { setLocaleSource } from './formatting';

// Surplus digits are cut, not rounded: 1.1234567 at 6 decimals keeps 123456. Just the first
// separator becomes a point, so "1,000,5" turns into "1.000,5" and is refused.
test.each<[text: string, decimals: number, separator: string, baseUnits: bigint | undefined]>([
  ['0.000249', 6, '.', 249n], // a floating-point product gives 248
  ['1.005', 6, '.', 1_005_000n],
  ['1.1234567', 6, '.', 1_123_456n],
  ['9007199254740993.000000000000000001', 18, '.', 9007199254740993000000000000000001n],
  ['7', 0, '.', 7n],
  ['7.9', 0, '.', 7n],
  [' 5. ', 2, '.', 500n],
  ['.5', 2, '.', 50n],
  ['0', 6, '.', 0n],
  ['1,5', 6, ',', 1_500_000n],
  ['1.5', 6, ',', 1_500_000n], // some keypads have only a point, whatever the language
  ['1,5', 6, '.', undefined],
  ['1,000.5', 6, '.', undefined],
  ['1.000,5', 6, ',', undefined],
  ['1,000,5', 6, ',', undefined],
  ['1.2.3', 6, '.', undefined],
  ['5 ALGO', 6, '.', undefined],
  ['1e3', 6, '.', undefined],
  ['-5', 6, '.', undefined],
  ['0x10', 6, '.', undefined],
  ['.', 6, '.', undefined],
  ['', 6, '.', undefined],
])('"%s" at %i decimals with "%s"', (text, decimals, separator, baseUnits) => {
  expect(toBaseUnits(text, decimals, separator)).toBe(baseUnits);
});

// Zeros are put in front until there is a whole digit: 28500 becomes 0028500, is split into 0 and
// 028500, and loses its last zeros.
test.each<[baseUnits: bigint, decimals: number, text: string]>([
  [1_000_000n, 6, '1'],
  [28_500n, 6, '0.0285'],
  [1n, 6, '0.000001'],
  [150n, 2, '1.5'],
  [150n, 0, '150'],
  [0n, 6, '0'],
  [1_234_567_890_123_456_789_012_345n, 18, '1234567.890123456789012345'],
])('%i base units at %i decimals are %s', (baseUnits, decimals, text) => {
  expect(toDecimalText(baseUnits, decimals)).toBe(text);
});

test('a decimal text is shown in the number format of the user, and typed without groups', () => {
  setLocaleSource(() => 'de-DE');
  // At least two decimals are written, and a text that is no number comes back unchanged.
  expect(['1234.5', '1.005', '7', 'all'].map(formatDecimalText)).toEqual([
    '1.234,50',
    '1,005',
    '7',
    'all',
  ]);
  expect(toTypedText(123_450n, 2)).toBe('1234,5');
});
