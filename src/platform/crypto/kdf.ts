/** PBKDF2 with HMAC-SHA256 in native code: in JavaScript it would take seconds on a phone. */
export async function pbkdf2Sha256(
  password: Uint8Array,
  salt: Uint8Array,
  iterations: number,
  length: number,
): Promise<Uint8Array> {
  // Loaded on demand: this is a large library, and the first screen doesn't need it
  const { pbkdf2 } = await import('react-native-quick-crypto');
  return new Promise((resolve, reject) => {
    pbkdf2(password as never, salt as never, iterations, length, 'sha256', (error, key) => {
      if (key) resolve(new Uint8Array(key));
      else reject(error ?? new Error('Key derivation gave no key'));
    });
  });
}
