import { hexToBytes } from '@noble/hashes/utils.js';

import { encodeAddress } from '@/utils/codecs/address';
import { getEd25519 } from '@/utils/codecs/ed25519';
import { phraseToSeed, seedToPhrase } from '@/utils/codecs/recoveryPhrase';

const SEED_BYTES = 32;
const SECRET_KEY_DIGITS = 128;

/**
 * A secret key is the 32-byte seed followed by the 32-byte public key, as in the chain's own tools. Callers must wipe
 * it after use.
 */
export function generateSecretKey(): Uint8Array {
  return secretKeyOf(getEd25519().utils.randomSecretKey());
}

export function secretKeyFromPhrase(phrase: string): Uint8Array {
  return secretKeyOf(phraseToSeed(phrase));
}

export function phraseOfSecretKey(secretKey: Uint8Array): string {
  const seed = secretKey.slice(0, SEED_BYTES);
  try {
    return seedToPhrase(seed);
  } finally {
    seed.fill(0);
  }
}

/** Reads 64 bytes written as hexadecimal digits, with or without "0x". */
export function parsePrivateKey(text: string): Uint8Array {
  const digits = text.trim().replace(/^0x/i, '');
  if (!/^[0-9a-f]+$/i.test(digits)) {
    throw new Error('Invalid private key: must be hexadecimal format');
  }
  if (digits.length !== SECRET_KEY_DIGITS) {
    throw new Error('Invalid private key: must be 64 bytes (128 hex characters)');
  }
  const secretKey = hexToBytes(digits);
  const expected = secretKeyOf(secretKey.slice(0, SEED_BYTES));
  const doHalvesMatch = expected.every((byte, i) => byte === secretKey[i]);
  expected.fill(0);
  if (!doHalvesMatch) {
    secretKey.fill(0);
    // The account's address is derived from the second half, but the first half could not sign for it
    throw new Error('Invalid private key: its two halves do not belong together');
  }
  return secretKey;
}

export function publicKeyOf(secretKey: Uint8Array): Uint8Array {
  return secretKey.slice(SEED_BYTES);
}

/** The public parts of a key: the address and the public key. */
export function accountOf(secretKey: Uint8Array): { address: string; publicKey: Uint8Array } {
  const publicKey = publicKeyOf(secretKey);
  return { address: encodeAddress(publicKey), publicKey };
}

/** Wipes the seed. */
function secretKeyOf(seed: Uint8Array): Uint8Array {
  const secretKey = new Uint8Array(2 * SEED_BYTES);
  secretKey.set(seed);
  secretKey.set(getEd25519().getPublicKey(seed), SEED_BYTES);
  seed.fill(0);
  return secretKey;
}
