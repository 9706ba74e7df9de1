import { decimalSeparator } from '@/platform/input/keypad';
import { setLocaleSource } from '@/utils/numbers/formatting';
import { explainInvalidAmount, parseTypedAmount } from './parseTypedAmount';

jest.mock('@/platform/input/keypad', () => ({ decimalSeparator: jest.fn() }));

function choose(locale: string, key: string) {
  setLocaleSource(() => locale);
  jest.mocked(decimalSeparator).mockReturnValue(key);
}

test.each([
  ['1,5', 'de-DE', '.', 150n],
  ['1.5', 'de-DE', '.', 150n],
  ['1,5', 'en-US', ',', 150n],
  ['1,5', 'en-US', '.', undefined],
  ['1.000,5', 'de-DE', '.', undefined],
  ['1,500', 'de-DE', ',', 150n],
  ['1.500', 'en-US', '.', 150n],
  ['1.500', 'fr-FR', ',', 150n],
  ['0.500', 'de-DE', '.', 50n],
  ['1.5000', 'de-DE', '.', 150n],
])('"%s" with %s chosen and "%s" on the number pad', (text, locale, key, amount) => {
  choose(locale, key);
  expect(parseTypedAmount(text, 2)).toBe(amount);
});

test.each([
  ['1.500', 'de-DE', ',', '1500 or 1,5'],
  ['12.345', 'de-DE', ',', '12345 or 12,345'],
  ['12.345', 'de-DE', '.', '12345 or 12.3450'],
  [' 1234.000', 'de-DE', '.', '1234000 or 1234.0'],
  ['1,500', 'en-US', ',', '1500 or 1,5'],
  ['1,500', 'de-CH', '.', '1500 or 1.5'],
])('"%s" with %s chosen and "%s" on the number pad may mean %s', (text, locale, key, meanings) => {
  choose(locale, key);
  expect(parseTypedAmount(text, 6)).toBeUndefined();
  expect(explainInvalidAmount(text)).toBe(`This can mean ${meanings}. Please write one of them.`);
  for (const meaning of meanings.split(' or ')) expect(parseTypedAmount(meaning, 6)).toBeDefined();
});

test.each([
  ['1,5', 'en-US', 'Please write a point instead of the comma'],
  ['0,500', 'de-CH', 'Please write a point instead of the comma'],
  [' ,5', 'en-US', 'Please write a point instead of the comma'],
  ['1,000.5', 'en-US', 'Please enter a valid amount'],
  ['1.000,5', 'de-DE', 'Please enter a valid amount'],
  ['1,5 ZUN', 'en-US', 'Please enter a valid amount'],
])('"%s" with %s chosen and a point on the number pad: "%s"', (text, locale, explanation) => {
  choose(locale, '.');
  expect(parseTypedAmount(text, 6)).toBeUndefined();
  expect(explainInvalidAmount(text)).toBe(explanation);
});
