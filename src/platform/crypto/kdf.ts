/** PBKDF2 with HMAC-SHA256, done natively: in JavaScript it would take a phone seconds. */
export async function pbkdf2Sha256(
  password: Uint8Array,
  salt: Uint8Array,
  iterations: number,
  length: number,
): Promise<Uint8Array> {
  // The whole of a crypto library, and no screen needs a key to be drawn
  const { pbkdf2 } = await import('react-native-quick-crypto');
  return new Promise((resolve, reject) => {
    pbkdf2(password as never, salt as never, iterations, length, 'sha256', (error, key) => {
      if (key) resolve(new Uint8Array(key));
      else reject(error ?? new Error('Key derivation gave no key'));
    });
  });
}
