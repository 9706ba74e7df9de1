/*
 * Checks that text from outside is reduced to one short line, and that a name which could pass for
 * an address or a registered name is recognised.
 */
import { looksLikeAddress, outsideLabel, outsideText, tidyText } from './tidyText';

// Removing invisible characters can leave blanks side by side, which is why blanks are joined a
// second time at the end.
test.each([
  ['line breaks and blanks of every kind', 'a\n\n\t\u00a0\u2800b\u3164\u200bc', 'a bc'],
  ['turned writing', 'pay \u202eecila\u202c \u2066now', 'pay ecila now'],
  ['blanks parted by what nobody sees', 'a \u200b \u2060 \u200b b', 'a b'],
  ['piled accents', `e${'\u0301'.repeat(50)}`, `e${'\u0301'.repeat(4)}`],
  ['joined emoji stay', '👩‍👩‍👧 ❤️', '👩‍👩‍👧 ❤️'],
])('tidies %s', (_what, text, tidied) => expect(tidyText(text)).toBe(tidied));

test('a name from outside is short, whatever was sent', () => {
  expect(outsideText(`  ${'👍'.repeat(100)}`, 5)).toBe('👍👍👍👍…');
  expect(outsideText(`Bob${' '.repeat(5000)}ALICE`)).toBe('Bob');
  expect(outsideText({ toString: () => 'x' })).toBe('');
});

test.each([
  ['KC7YIE...4M3E', true],
  ['kc7yie…4m3e', true],
  ['KC7YIE . . . 4M3E', true],
  ['KC7YIE\u2024\u2024\u20244M3E', true],
  ['KC7YIE\u00b7\u00b7\u00b74M3E', true],
  ['KC7YIE\uff0e\uff0e\uff0e4M3E', true],
  ['A'.repeat(58), true],
  ['bob.zun', false],
  ['Alice... Bob', false],
])('%s looks like an address: %s', (name, expected) =>
  expect(looksLikeAddress(name)).toBe(expected),
);

// Only a label without blanks, with a Latin letter before a dot, is refused for characters beyond
// U+024F. So "ü" passes, and so does a Cyrillic note around a name.
test.each([
  ['bob.zun', 'bob.zun'],
  ['b\u043Eb.zun', undefined],
  ['\uFF42ob.zun', undefined],
  ['b\u043Eb.\u0437\u0443\u043D', undefined],
  ['Müller.Konto', 'Müller.Konto'],
  ['Счёт для bob.zun', 'Счёт для bob.zun'],
  ['Счёт', 'Счёт'],
])('an account from outside called %s gets the label %s', (text, label) =>
  expect(outsideLabel(text)).toBe(label),
);
