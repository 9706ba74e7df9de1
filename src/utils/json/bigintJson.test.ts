import { fromJson, toJson } from './bigintJson';

test('big integers keep every digit at any depth, and other values stay the same', () => {
  const value = {
    amount: 12345678901234567890n,
    rows: [{ amount: -1n, decimals: 6 }, null, 'text', true, [0n]],
  };

  const json = toJson(value);

  expect(json).toContain('{"__bigint":"12345678901234567890"}');
  expect(fromJson(json)).toEqual(value);
  expect(fromJson(toJson(5n))).toBe(5n);
});
