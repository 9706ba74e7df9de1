import type { ClaimableItem } from '@/services/claims/claimableItem';
import { setLocaleSource } from '@/utils/numbers/formatting';
import { amountText, formatTokenAmount, sumByToken } from './claimTexts';

test.each([
  [5n, 0, 6, 'en-US', '5'],
  [1_234_567n, 6, 6, 'en-US', '1.234567'],
  [1_234_567n, 6, 4, 'en-US', '1.2345'],
  [1_000_000_001n, 9, 6, 'en-US', '1.000000'],
  [1n, 18, 4, 'en-US', '0.0000'],
  [10n ** 24n, 24, 6, 'en-US', '1'],
  [2n ** 100n, 6, 6, 'en-US', '1,267,650,600,228,229,401,496,703.205376'],
  [1_234_500_000n, 6, 6, 'de-DE', '1.234,5'],
])('%s with %s decimals, cut to %s in %s: %s', (amount, decimals, limit, locale, text) => {
  setLocaleSource(() => locale);
  expect(formatTokenAmount(amount, decimals, limit)).toBe(text);
});

test('allowances are summed by token, and an amount without decimals is no number', () => {
  setLocaleSource(() => 'en-US');
  const items = [
    { contractId: 1000, amount: 10n ** 23n, tokenDecimals: 0, decimalsUnknown: true },
    { contractId: 200, amount: 15n, tokenDecimals: 1 },
    { contractId: 200, amount: 20n, tokenDecimals: 1 },
  ] as ClaimableItem[];
  expect(sumByToken(items).map((sum) => [amountText(sum), sum.sources])).toEqual([
    ['3.5', 2],
    ['Unknown amount', 1],
  ]);
});
