/*
 * Checks how amounts and prices are written, in two ways: through a double and `Intl`, or digit by
 * digit where a double would lose some. The first tables pass a locale, so they don't depend on
 * the setting. Later tests replace the locale source, which is shared by the module and never
 * reset, so their order matters.
 */
import {
  compareBigIntSafe,
  formatAssetBalance,
  formatCurrency,
  formatNativeBalance,
  formatNumber,
  formatTokenBalance,
  formatCoins,
  formatExactAmount,
  formatMinimum,
  formatZunBalance,
  setLocaleSource,
  subtractBigIntSafe,
  userDecimalSeparator,
} from './formatting';

const inEnglish = { locale: 'en-US' };

// The number of digits follows the size: 12.345678 gets four, 1234.56789 two. Rounding can make an
// amount longer: 999,999,999,999,999,999.999 becomes a one with 18 zeros, so the length has to be
// taken after rounding.
test.each<[amount: bigint | number, decimals: number, text: string]>([
  [0n, 6, '0'],
  [2_000_000n, 6, '2'],
  [1_500_000n, 6, '1.50'],
  [1_234_567_890n, 6, '1,234.57'],
  [12_345_678, 6, '12.3457'],
  [1n, 6, '0.000001'],
  [-1_500_000n, 6, '-1.50'],
  [5n, 1, '0.50'],
  [123n, 0, '123'],
  [1_234_567_890_123_456_789n, 18, '1.2346'],
  [2n ** 64n - 1n, 0, '18,446,744,073,709,551,615'],
  [2n ** 64n - 1n, 6, '18,446,744,073,709.55'],
  [-(10n ** 20n) - 55n, 2, '-1,000,000,000,000,000,000.55'],
  [999_999_999_999_999_999_999n, 3, '1,000,000,000,000,000,000'],
  [
    2n ** 256n - 1n,
    18,
    '115,792,089,237,316,195,423,570,985,008,687,907,853,269,984,665,640,564,039,457.58',
  ],
])('%s base units with %s decimals are %s', (amount, decimals, text) => {
  expect(formatTokenBalance(amount, decimals, inEnglish)).toBe(text);
});

test.each([
  [123_456_789_012_345_678n, '0.123456789012345678'],
  [-123_456_789_012_345_678n, '-0.123456789012345678'],
  [12_345_678_901_234_567n, '0.012345678901234567'],
  [1_234_567_890_123_456_789n, '1.234567890123456789'],
])('with all 18 decimals, %s base units are %s', (amount, text) => {
  expect(formatTokenBalance(amount, 18, { ...inEnglish, decimals: 18 })).toBe(text);
});

// The formatter writes a single fraction digit, which is then replaced by the whole fraction, so
// its own limit on digits doesn't matter.
test.each([
  [0n, '0'],
  [5n, `0.${'0'.repeat(254)}5`],
  [2n ** 256n - 1n, `0.${'0'.repeat(177)}${2n ** 256n - 1n}`],
])('a token may have 255 decimals, more than a formatter writes: %s base units', (amount, text) => {
  expect(formatTokenBalance(amount, 255, { ...inEnglish, decimals: 255 })).toBe(text);
  expect(() => formatTokenBalance(Number(amount), 255, { decimals: 255 })).not.toThrow();
});

test.each([
  ['de-DE', '1.234,57', '18.446.744.073.709.551.615'],
  ['en-IN', '1,234.57', '1,84,46,74,40,73,70,95,51,615'],
  ['ar-EG', '١٬٢٣٤٫٥٧', '١٨٬٤٤٦٬٧٤٤٬٠٧٣٬٧٠٩٬٥٥١٬٦١٥'],
])('in %s', (locale, small, large) => {
  expect(formatNativeBalance(1_234_567_890n, 'ZUN', { locale })).toBe(small);
  // This amount is too large for a double. A power of ten is formatted and its digits are
  // replaced, which keeps the groups of the locale, such as those of two digits in India.
  expect(formatAssetBalance(2n ** 64n - 1n, 0, { locale })).toBe(large);
});

// 1e-12 gets at most eight digits and so rounds to zero. For NaN the number of digits is NaN too,
// which `Intl` refuses, as it does the unknown locale; both are then written by `toFixed`.
test.each([
  [1234.001, {}, '1,234.00'],
  [0.00005, {}, '0.00005'],
  [1e-12, {}, '0.00'],
  [0.1 + 0.2, {}, '0.30'],
  [1.5, { decimals: 4, showTrailingZeros: true }, '1.5000'],
  [1.55, { decimals: 0 }, '2'],
  [1200, { compact: true }, '1.2K'],
  [Number.NaN, {}, 'NaN'],
  [1.5, { locale: 'no such locale' }, '1.5000'],
])('the number %s with %o is %s', (value, options, text) => {
  expect(formatNumber(value, { ...inEnglish, ...options })).toBe(text);
});

// "none" is no valid currency code, so `Intl` throws and the dollar sign of the fallback appears.
test.each([
  [0.004, {}, '<$0.01'],
  [0, {}, '$0.00'],
  [1234.5, {}, '$1,234.50'],
  [1234.5, { showCurrencySymbol: false }, '1,234.50'],
  [-3, {}, '-$3.00'],
  [2.5, { currency: 'none' }, '$2.50'],
])('the value %s with %o is %s', (value, options, text) => {
  expect(formatCurrency(value, { ...inEnglish, ...options })).toBe(text);
});

test('uses the locale of the setting, else that of the device', () => {
  // Has to come before the first `setLocaleSource`, while the device's locale still applies.
  const onDevice = formatNativeBalance(1_234_567_890n);
  setLocaleSource(() => 'de-DE');
  expect(formatNativeBalance(1_234_567_890n)).toBe('1.234,57');
  setLocaleSource(() => 'system');
  expect(formatNativeBalance(1_234_567_890n)).toBe(onDevice);
  setLocaleSource(() => {
    throw new Error('not loaded');
  });
  expect(formatNativeBalance(1_234_567_890n)).toBe(onDevice);
});

test('formatZunBalance writes all decimals in the same way for every locale', () => {
  setLocaleSource(() => 'de-DE');
  expect(formatZunBalance(1_234_567n)).toBe('1.234567');
  expect(formatZunBalance(0)).toBe('0.000000');
  expect(formatZunBalance(-50n)).toBe('-0.000050');
  expect(formatZunBalance(2n ** 64n - 1n)).toBe('18446744073709.551615');
});

// The first amount would still fit a double, but times a million it exceeds half the safe range,
// so it is written digit by digit.
test.each([
  ['en-US', '8,751,323,412.271733', '1,234.500000', '.'],
  ['de-DE', '8.751.323.412,271733', '1.234,500000', ','],
  // Its digits have two code units
  ['ff-Adlm', '𞥘⹁𞥗𞥕𞥑⹁𞥓𞥒𞥓⹁𞥔𞥑𞥒.𞥒𞥗𞥑𞥗𞥓𞥓', '𞥑⹁𞥒𞥓𞥔.𞥕𞥐𞥐𞥐𞥐𞥐', '.'],
])('in %s, exact amounts have all their digits in groups', (locale, amount, coins, separator) => {
  setLocaleSource(() => locale);
  expect(formatExactAmount(8_751_323_412_271_733n, 6)).toBe(amount);
  expect(formatCoins(1_234_500_000n)).toBe(coins);
  expect(userDecimalSeparator()).toBe(separator);
});

// 59.999999 gets four decimals, so the unit is 100 and the remainder of 99 is taken off. 19 is
// less than its unit of 10^10 and stays whole, as it would otherwise become 0.
test.each([
  [1_173_649_999n, 6, '1,173.64'],
  [59_999_999n, 6, '59.9999'],
  [999_999_999_999_999_999n, 18, '0.9999'],
  [19n, 18, '0.000000000000000019'],
  [75n, 0, '75'],
])('a minimum of %s base units with %s decimals is never rounded up', (amount, decimals, text) => {
  setLocaleSource(() => 'en-US');
  expect(formatMinimum(amount, decimals)).toBe(text);
});

test('distinguishes amounts that are equal as doubles', () => {
  expect(compareBigIntSafe(5n, 7)).toBeLessThan(0);
  expect(compareBigIntSafe(2n ** 64n, 2n ** 64n - 1n)).toBeGreaterThan(0);
  // As doubles both are 2^64, and the difference would be 0.
  expect(subtractBigIntSafe(2n ** 64n, 2n ** 64n - 1n)).toBe(1);
});
