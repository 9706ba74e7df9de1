/**
 * Derives key bytes with PBKDF2 and HMAC-SHA-256 through the browser's Web Crypto.
 */
export async function pbkdf2Sha256(
  password: Uint8Array,
  salt: Uint8Array,
  iterations: number,
  length: number,
): Promise<Uint8Array> {
  const key = await crypto.subtle.importKey('raw', password as BufferSource, 'PBKDF2', false, [
    'deriveBits',
  ]);
  const parameters = {
    name: 'PBKDF2',
    hash: 'SHA-256',
    salt: salt as BufferSource,
    iterations,
  };
  // `deriveBits` counts in bits: a `length` of 32 asks for 256.
  return new Uint8Array(await crypto.subtle.deriveBits(parameters, key, length * 8));
}
