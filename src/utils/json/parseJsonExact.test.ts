/*
 * Checks that integers too large for a `number` become a `bigint` and other values stay as they
 * are, that broken texts throw, and that texts cut off midway do so quickly.
 */
import { parseJsonExact } from './parseJsonExact';

test('keeps every digit of large integers and changes nothing else', () => {
  // The price and 1.5000000000000e+30 are long enough for the search to find them, but consist of
  // more than digits, so each stays a `number`.
  const json = `{
    "total": 18446744073709551615, "debt": -9007199254740993, "list": [9007199254740993],
    "small": 42, "largest": 9007199254740991, "price": 0.12345678901234567, "far": 1.5000000000000e+30,
    "text": "a \\"quoted\\" 18446744073709551615, [18446744073709551615] \\\\", "none": null
  }`;

  expect(parseJsonExact(json)).toEqual({
    total: 18446744073709551615n,
    debt: -9007199254740993n,
    list: [9007199254740993n],
    small: 42,
    largest: 9007199254740991,
    price: 0.12345678901234567,
    far: 1.5e30,
    text: 'a "quoted" 18446744073709551615, [18446744073709551615] \\',
    none: null,
  });
  expect(parseJsonExact('18446744073709551615')).toBe(18446744073709551615n);
});

test('a record from outside that looks like our marker is not converted', () => {
  const rows = [{ bio: 'Call 1234567890123456' }, { __bigint: 'x' }, { __bigint: '5' }];
  expect(parseJsonExact(JSON.stringify(rows))).toEqual(rows);
});

test.each(['', '{"a":', `{"a":${'9'.repeat(80)}}`, '[12345678901234567890,]', '<html>'])(
  'refuses %j',
  (text) => {
    expect(() => parseJsonExact(text)).toThrow(/JSON|digits/);
  },
);

test('a response that ends in the middle of a text with many quotation marks is refused at once', () => {
  const startTime = performance.now();
  // 2^53 has 16 digits and follows a blank, which sends the text the slower way. Otherwise
  // `JSON.parse` alone would refuse it.
  const text = JSON.stringify({ id: 1, metadata: ` ${2 ** 53} ${'"a'.repeat(30_000)}` });
  // Without its last four characters the text ends in a lone backslash.
  const starts = [-1, -2, -3, -4].map((end) => text.slice(0, end));
  for (const start of [...starts, `${starts[3]}\n`]) expect(() => parseJsonExact(start)).toThrow();
  expect(performance.now() - startTime).toBeLessThan(1000);
});
