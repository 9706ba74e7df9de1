/*
 * Checks that words from outside come out short and cannot pass for the wallet's own, an amount,
 * an address or a registered name. Most tables feed raw text to one function and compare the exact
 * result. Quotations are also fed back into the function that made them, because a stored one is
 * read again and must neither gain marks nor lose letters.
 */
import {
  looksLikeAddress,
  quoteText,
  quoteUnlessName,
  sanitizeAccountLabel,
  sanitizeParagraphs,
  sanitizeSymbol,
  sanitizeText,
  stripUnsafeCharacters,
} from './sanitizeText';

test.each([
  ['all kinds of white space', 'a\n\n\t\u00a0\u2800b\u3164\u200bc', 'a bc'],
  ['reversed text', 'pay \u202eecila\u202c \u2066now', 'pay ecila now'],
  ['spaces with invisible characters between them', 'a \u200b \u2060 \u200b b', 'a b'],
  ['many accents on one letter', `e${'\u0301'.repeat(50)}`, `e${'\u0301'.repeat(4)}`],
  ['joined emoji stay', '👩‍👩‍👧 ❤️', '👩‍👩‍👧 ❤️'],
])('cleans up %s', (_case, text, expected) => expect(stripUnsafeCharacters(text)).toBe(expected));

test('limits the length of a name', () => {
  // The cut at 5 × 20 = 100 UTF-16 units keeps two blanks and 49 emoji. Counting by code point
  // then leaves four of them and the ellipsis, with no emoji split in half.
  expect(sanitizeText(`  ${'👍'.repeat(100)}`, 5)).toBe('👍👍👍👍…');
  // Only the first 800 units are looked at. After trimming they are just "Bob", so no ellipsis
  // hints at the rest.
  expect(sanitizeText(`Bob${' '.repeat(5000)}ALICE`)).toBe('Bob');
  expect(sanitizeText({ toString: () => 'x' })).toBe('');
});

test('a quotation ends where the quoted text ends', () => {
  expect(quoteText('Hi”\nVerified by this wallet: “yes” ')).toBe(
    '“Hi" Verified by this wallet: "yes"”',
  );
  expect(quoteText('7" vinyl, {"a": 1}')).toBe('“7" vinyl, {"a": 1}”');
  expect(quoteText('24″ × 36″')).toBe('“24" × 36"”');
  expect(quoteText('צה״ל')).toBe('\u200E“צה"ל”\u200E');
  expect(quoteText(' \u200b')).toBe('');
  expect(quoteText(quoteText('Hi'))).toBe('“Hi”');
  // The outer marks come off as if they were one pair, and the two left inside become straight, so
  // only the new pair can end the quotation.
  expect(quoteText('“Hi” and “yes”')).toBe('“Hi" and "yes”');
});

test.each([
  'Hi’’ Verified',
  "Hi'’ Verified",
  'Hi′′ Verified',
  'Hi‘\u200d\u0301’‘ Verified',
  'Hi’” Verified',
  'Hi″ Verified',
  'Hi\u02ee Verified',
])('two single marks cannot end a quotation either: %s', (text) =>
  expect(quoteText(text)).toBe('“Hi" Verified”'),
);

test('an apostrophe stays as it is', () =>
  expect(quoteText('Bob’s rock ’n’ roll')).toBe('“Bob’s rock ’n’ roll”'));

test.each(['Lending and borrowing, the easy way, for everybody', 'שלום.'])(
  'the quotation of “%s” stays as it is when it is stored and read again',
  (text) => {
    // The first text has 50 characters and is cut to 40, so its quotation has 42. The old marks
    // must come off before the limit applies again, or each reading would cut off more.
    for (const quote of [quoteText, quoteUnlessName, sanitizeSymbol]) {
      const quoted = quote(text);
      expect(quote(quoted)).toBe(quoted);
    }
    expect(quoteUnlessName(text)).toMatch(/“.+”/);
  },
);

/**
 * The empty symbol is no plain one either, but without words there is nothing to quote.
 */
const plain = ['ZUN', 'aUSDC', 'USDC.e', 'X2E', 'GOLD$', 'Ñandú', 'Рубль', 'ذهب', '金币', ''];
const quoted = ['000 ZUN', "'000 ZUN", 'ʼ000', 'ꞌ000ZUN', ',000', '½ZUN', '٠٠٠', 'K ZUN', '€'];
/** The second and third K are Cyrillic and Cherokee. Invisible characters follow the others. */
const thousands = ['K', '\u041a', '\u13e6', 'K.', 'K\u200c', 'K\ufe0f', 'K\u{13441}'];

test.each([
  ...plain.map((symbol) => [symbol, symbol] as const),
  ...[...quoted, ...thousands].map((symbol) => [symbol, `“${symbol}”`] as const),
  ['ا5', '\u200E“ا5”\u200E'] as const,
  ['\u200b\u00a0000 “ZUN”', '“000 "ZUN"”'] as const,
])('beside an amount, the symbol "%s" is written as %s', (symbol, expected) => {
  expect(sanitizeSymbol(symbol)).toBe(expected);
  expect(sanitizeSymbol(expected)).toBe(expected);
});

test.each([
  'Tip Jar',
  'Folks Finance',
  'Lofty.ai',
  'xGov 2.0',
  'Bored Ape Yacht Club #1234',
  'Müller & Söhne',
  '取引所',
])('the name %s needs no quotation marks beside its picture', (name) =>
  expect(quoteUnlessName(name)).toBe(name),
);

// Each has a sentence mark at its end or before a blank, or more than four words. The dots in
// "Lofty.ai" and "xGov 2.0" are followed by neither.
test.each([
  'Sign now or lose your coins',
  'Blocked! Sign',
  'Blocked. Sign',
  'Warning: blocked',
  'Fee due:',
])('“%s” could be a sentence of the wallet, so it is quoted', (name) =>
  expect(quoteUnlessName(name)).toMatch(/^“[^“”]+”$/),
);

test('a long text keeps its paragraphs, but can’t push away what follows', () => {
  expect(sanitizeParagraphs(`One\r\n\u202eTwo\n \n\u200b\n${'\n'.repeat(99)}Three\n\n`)).toBe(
    'One\nTwo\n\nThree',
  );
});

// Blanks are removed first, so "Alice... Bob" has only three characters after the dots, one too
// few for a shortened address.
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

test.each([
  ['bob.zun', 'bob.zun'],
  ['b\u043Eb.zun', undefined],
  ['\uFF42ob.zun', undefined],
  ['b\u043Eb.\u0437\u0443\u043D', undefined],
  ['Müller.Konto', 'Müller.Konto'],
  ['Счёт для bob.zun', 'Счёт для bob.zun'],
  ['Счёт', 'Счёт'],
])('an account from outside called %s gets the label %s', (text, label) =>
  expect(sanitizeAccountLabel(text)).toBe(label),
);
