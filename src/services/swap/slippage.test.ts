/*
 * Checks that unusable stored settings fall back to 1 percent and that the minimum loses no
 * digits.
 */
import { untypedStorage } from '~/tests/support/untypedStorage';
import { getStoredSlippage, minimumAfterSlippage } from './slippage';

test.each([
  ['', 1],
  ['0', 1],
  ['50', 50],
  ['50.5', 1],
  ['much', 1],
  ['2.5x', 2.5],
])('the stored value "%s" is read as a tolerance of %d', async (text, percent) => {
  await untypedStorage.setItem('@zun_wallet_slippage_tolerance', text);
  expect(await getStoredSlippage()).toBe(percent);
});

test('the minimum of a large amount is exact', () => {
  // 0.07 percent leaves 99_930_000 of 100_000_000 parts; floating-point numbers would lose the
  // final 9_993.
  expect(minimumAfterSlippage(10n ** 19n + 10_000n, 0.07)).toBe(9_993_000_000_000_009_993n);
});
