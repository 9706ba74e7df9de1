import { pbkdf2 } from 'react-native-quick-crypto';

/** PBKDF2 with HMAC-SHA256, done natively: in JavaScript it would take a phone seconds. */
export function pbkdf2Sha256(
  password: Uint8Array,
  salt: Uint8Array,
  iterations: number,
  length: number,
): Promise<Uint8Array> {
  return new Promise((resolve, reject) => {
    pbkdf2(password as never, salt as never, iterations, length, 'sha256', (error, key) => {
      if (key) resolve(new Uint8Array(key));
      else reject(error ?? new Error('Key derivation gave no key'));
    });
  });
}
