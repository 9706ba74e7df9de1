import { compareVersions, parseAppInfo } from './appInfo';
import { getDerivationPath, requireRange } from './app/derivation';

const response = (...parts: (string | number)[]) =>
  Uint8Array.from(
    parts.flatMap((part) =>
      typeof part === 'number' ? part : [part.length, ...new TextEncoder().encode(part)],
    ),
  );

test.each([
  ['with flags', response(1, 'Algorand', '2.1.3', 1, 2, 0x90, 0), 'Algorand', '2.1.3'],
  ['without a version', response(1, 'BOLOS', 0x90, 0), 'BOLOS', '1.0.0'],
  ['with a truncated version', response(1, 'BOLOS', 9, 0x32, 0x90, 0), 'BOLOS', '1.0.0'],
])('parses a response %s', (_, bytes, name, version) => {
  expect(parseAppInfo(bytes)).toEqual({ name, version });
});

test.each([
  [response(0x90, 0), 'response length: 0'],
  [response(1, 9, 65, 0x90, 0), 'name end: 11, data length: 3'],
])('rejects an invalid response', (bytes, message) => {
  expect(() => parseAppInfo(bytes)).toThrow(message);
});

test.each([
  ['2.1', '2.1.0', 0],
  ['2.10.0', '2.9.9', 1],
  ['1.0.0', '1.0.1', -1],
  ['2.x.1', '2.5.0', 1],
])('compares version %s with %s', (first, second, result) => {
  expect(compareVersions(first, second)).toBe(result);
});

test('derivation indexes have 31 bits', () => {
  expect(getDerivationPath(2147483647)).toBe("m/44'/283'/2147483647'/0/0");
  for (const index of [2147483648, -1, 1.5]) {
    expect(() => getDerivationPath(index)).toThrow(/^Derivation index/);
  }
  requireRange(2147483645, 3);
  expect(() => requireRange(2147483646, 3)).toThrow('exceeds maximum of 2147483647');
  expect(() => requireRange(0, 0)).toThrow('count must be a positive integer');
});
