import { decimalSeparator } from '@/platform/input/keypad';
import { setLocaleSource } from '@/utils/numbers/formatting';
import { typedAmount } from './AmountBlock';

jest.mock('@/platform/input/keypad');

test.each([
  ['1,5', 'de-DE', '.', 150n],
  ['1.5', 'de-DE', '.', 150n],
  ['1,5', 'en-US', ',', 150n],
  ['1,5', 'en-US', '.', undefined],
  ['1.000,5', 'de-DE', '.', undefined],
])('"%s" with %s chosen and "%s" on the number pad', (text, locale, key, amount) => {
  setLocaleSource(() => locale);
  jest.mocked(decimalSeparator).mockReturnValue(key);
  expect(typedAmount(text, 2)).toBe(amount);
});
