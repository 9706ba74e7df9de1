import { compareVersions, readAppInfo } from './appInfo';
import { getDerivationPath, requireRange } from './app/derivation';

const answer = (...parts: (string | number)[]) =>
  Uint8Array.from(
    parts.flatMap((part) =>
      typeof part === 'number' ? part : [part.length, ...new TextEncoder().encode(part)],
    ),
  );

test.each([
  ['with flags', answer(1, 'Algorand', '2.1.3', 1, 2, 0x90, 0), 'Algorand', '2.1.3'],
  ['without a version', answer(1, 'BOLOS', 0x90, 0), 'BOLOS', '1.0.0'],
  ['with a version cut off', answer(1, 'BOLOS', 9, 0x32, 0x90, 0), 'BOLOS', '1.0.0'],
])('an answer %s', (_, bytes, name, version) => {
  expect(readAppInfo(bytes)).toEqual({ name, version });
});

test.each([
  [answer(0x90, 0), 'response length: 0'],
  [answer(1, 9, 65, 0x90, 0), 'name end: 11, data length: 3'],
])('an answer that can not be read', (bytes, message) => {
  expect(() => readAppInfo(bytes)).toThrow(message);
});

test.each([
  ['2.1', '2.1.0', 0],
  ['2.10.0', '2.9.9', 1],
  ['1.0.0', '1.0.1', -1],
  ['2.x.1', '2.5.0', 1],
])('version %s against %s', (first, second, result) => {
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
