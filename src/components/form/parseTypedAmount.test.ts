import { decimalSeparator } from '@/platform/input/keypad';
import { toTypedText } from '@/utils/numbers/decimalAmount';
import { formatExactAmount, formatMinimum, setLocaleSource } from '@/utils/numbers/formatting';
import { toLatinDigits } from '@/utils/numbers/latinDigits';
import { randomFrom } from '~/tests/support/randomFrom';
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
  ['1.000,5', 'de-DE', '.', 100_050n],
  ['1 000,5', 'fr-FR', ',', 100_050n],
  ['1.000,5', 'en-US', ',', undefined],
  ['1,000.5', 'de-DE', '.', undefined],
  ['10.00,5', 'de-DE', '.', undefined],
  ['1.000,5,5', 'de-DE', '.', undefined],
  ['1,500', 'de-DE', ',', 150n],
  ['1.500', 'en-US', '.', 150n],
  ['1.500', 'fr-FR', ',', 150n],
  ['1.500', 'pt-PT', ',', 150n],
  ['1.500', 'fr-CH', ',', 150n],
  ['1,500', 'fr-CH', ',', 150n],
  ['1,500', 'en-ZA', ',', 150n],
  ['1.500', 'en-IN', '.', 150n],
  ['1.500', 'ar-EG', '.', 150n],
  ['1.500', 'bg-BG', ',', 150n], // the symbol of the dollar contains points there
  ['0.500', 'de-DE', '.', 50n],
  ['1.5000', 'de-DE', '.', 150n],
])('"%s" with %s chosen and "%s" on the number pad', (text, locale, key, amount) => {
  choose(locale, key);
  expect(parseTypedAmount(text, 2)).toBe(amount);
});

test.each([
  ['1.500', 'de-DE', ',', '1500 or 1,5'],
  ['12.345', 'de-DE', ',', '12345 or 12,345'],
  ['1.500', 'de-DE', '.', '1500 or 1,5'],
  ['12.345', 'de-DE', '.', '12345 or 12,3450'],
  [' 1234.000', 'de-DE', '.', '1234000 or 1234,0'],
  ['1,500', 'en-US', ',', '1500 or 1.5'],
  ['1,500', 'de-CH', '.', '1500 or 1.5'],
  // Prices have other thousands separators than amounts there
  ['1.500', 'de-AT', ',', '1500 or 1,5'],
  ['1,500', 'en-FI', ',', '1500 or 1,5'],
  ['12,345', 'en-DE', ',', '12345 or 12,3450'],
  ['1,500', 'ar-EG', ',', '1500 or 1٫5'],
])('"%s" with %s chosen and "%s" on the number pad may mean %s', (text, locale, key, meanings) => {
  choose(locale, key);
  expect(parseTypedAmount(text, 6)).toBeUndefined();
  expect(explainInvalidAmount(text)).toBe(`This can mean ${meanings}. Please write one of them.`);
  // Also if the number pad lacks the separator
  for (const meaning of meanings.split(' or '))
    for (const written of [meaning, meaning.replace(/[.,]/, key)])
      expect(parseTypedAmount(written, 6)).toBeDefined();
});

test.each([
  ['1,5', 'en-US', 'Please write a point instead of the comma'],
  ['0,500', 'de-CH', 'Please write a point instead of the comma'],
  [' ,5', 'en-US', 'Please write a point instead of the comma'],
  ['1.000,5', 'en-US', 'Please enter a valid amount'],
  ['1,5 ZUN', 'en-US', 'Please enter a valid amount'],
])('"%s" with %s chosen and a point on the number pad: "%s"', (text, locale, explanation) => {
  choose(locale, '.');
  expect(parseTypedAmount(text, 6)).toBeUndefined();
  expect(explainInvalidAmount(text)).toBe(explanation);
});

test.each([
  ...['en-US', 'en-GB', 'de-DE', 'fr-FR', 'es-ES', 'it-IT', 'pt-BR', 'pt-PT', 'ja-JP', 'zh-CN'],
  ...['ko-KR', 'ru-RU', 'pl-PL', 'sv-SE', 'de-CH', 'de-AT', 'fr-CH', 'en-IN', 'hi-IN', 'bn-BD'],
  ...['ar-EG', 'ar-MA', 'fa-IR', 'he-IL', 'en-ZA', 'bg-BG', 'my-MM', 'mr-IN', 'ff-Adlm', 'ne-NP'],
  ...['en-DE', 'en-FI', 'es-CR', 'it-CH'],
])('an amount that the wallet writes in %s is read as the same amount, or not at all', (locale) => {
  const { upTo, oneOf } = randomFrom(1);
  for (const key of ['.', ',']) {
    choose(locale, key);
    for (let i = 0; i < 300; i++) {
      const decimals = oneOf([0, 2, 6, 18]);
      const amount = BigInt(upTo(10 ** oneOf([2, 4, 7, 10]))) * 10n ** BigInt(upTo(14));
      const written = oneOf([formatExactAmount(amount, decimals), formatMinimum(amount, decimals)]);
      const text = toLatinDigits(written); // as amount fields do
      const read = parseTypedAmount(text, decimals);
      if (read === undefined) expect(text).toMatch(/^\d{1,3}[.,]\d{3}$/);
      else expect(formatExactAmount(read, decimals)).toBe(written);
      // The wallet enters such texts itself, for example after "Max"
      expect(parseTypedAmount(toTypedText(amount, decimals), decimals)).toBe(amount);
    }
  }
});
