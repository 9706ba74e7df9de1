/*
 * Checks both directions of the account URI: reading keys or watched addresses from it, and
 * writing one for a full key. Keys come from a published test vector, so the public half that is
 * derived from a seed can be compared with a known value.
 */
import {
  generateArc0300AccountExportUri,
  normalizeBase64ToHex,
  parseArc0300AccountImportUri,
} from './arc0300';

// RFC 8032, the first test vector
const seed = '9d61b19deffd5a60ba844af492ec2cc44449c5697b326919703bac031cae7f60';
const key = `${seed}d75a980182b10ab7d54bfed3c964073a0ee172f3daa62325af021a68f707511a`;
const written = (hex: string, as: BufferEncoding) => Buffer.from(hex, 'hex').toString(as);

// In the first case the "+" becomes a blank that is trimmed off the key, and the second key has no
// name because names are matched by position. In the second, everything after the second "?" is
// dropped, and "100%" stays because it holds no complete escape.
test.each([
  [
    ' AVM://account//import/more?privatekey=+k1&privatekey=k2&name=A%20b&address=X&page=1\n',
    {
      kind: 'standard',
      entries: [{ privateKeyBase64: 'k1', name: 'A b' }, { privateKeyBase64: 'k2' }],
    },
  ],
  [
    'algorand://account/import?address=A&name=n&address=100%?address=C',
    { kind: 'watch', entries: [{ address: 'A' }, { address: '100%' }] },
  ],
  ['avm://account/import?privatekey=', { kind: 'standard', entries: [{ privateKeyBase64: '' }] }],
  ['avm://Account/import?address=A', undefined],
  ['avm://account/import?page=1&checksum=2', undefined],
  ['avm://account/import?address=A\n&address=B', undefined],
  ['zun://account/import?address=A', undefined],
])('reads %j', (uri, expected) => {
  expect(parseArc0300AccountImportUri(uri)).toEqual(expected);
});

test('a seed and a full key, as base64 or base64url, give the same key', () => {
  for (const text of [seed, key].flatMap((h) => [written(h, 'base64'), written(h, 'base64url')])) {
    expect(normalizeBase64ToHex(text)).toBe(key);
  }
});

test('refuses a key with a wrong length or an invalid character', () => {
  // 64 base64 characters hold 64 × 6 / 8 = 48 bytes, neither a seed of 32 nor a key of 64.
  expect(() => normalizeBase64ToHex('A'.repeat(64))).toThrow(
    'Unsupported ARC-0300 private key length: 48 bytes',
  );
  expect(() => normalizeBase64ToHex(`!${written(seed, 'base64url')}`)).toThrow('Invalid base64url');
  expect(() => generateArc0300AccountExportUri({ privateKeyBytes: new Uint8Array(32) })).toThrow(
    'Invalid private key length: expected 64 bytes, got 32',
  );
});

test('the exported URI contains the full key and the name', () => {
  const privateKeyBytes = Uint8Array.from(Buffer.from(key, 'hex'));
  const uri = generateArc0300AccountExportUri({ privateKeyBytes, name: 'Zoë & co?' });
  const text = written(key, 'base64url');
  expect(uri).toBe(`avm://account/import?privatekey=${text}&name=Zo%C3%AB%20%26%20co%3F`);
  expect(parseArc0300AccountImportUri(uri)?.entries).toEqual([
    { privateKeyBase64: text, name: 'Zoë & co?' },
  ]);
});
