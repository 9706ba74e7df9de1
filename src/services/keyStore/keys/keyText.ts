import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { Buffer } from 'buffer';
import { crypto } from '@/platform/adapters';
import { pbkdf2Sha256 } from '@/platform/crypto/kdf';
import { AccountStorageError } from '@/services/model/errors';
import { withErrorContext } from '@/utils/errors/withErrorContext';
import { BLOCK, applyAesCtr, startMac } from './cipher';
import { hexDigits, readHexDigits } from './hexDigits';

/**
 * The text in which a secret key is stored: salt ":" IV ":" ciphertext ":" MAC. Stored keys can only be
 * read while every constant and every step here stays as it is.
 */
const ENCRYPTION_KEY_ITERATIONS = 10_000;
const MAC_KEY_SUFFIX = '_zun_hmac';
const FORMAT = /^((?:[0-9a-f]{2})+):([0-9a-f]{32}):([^:]+):([^:]+)$/i;

/** A key text that doesn't open: it was altered, or encrypted under another password. */
export class KeyTextError extends Error {}

export async function encryptKey(secretKey: Uint8Array, password: Uint8Array): Promise<string> {
  const salt = await crypto.getRandomBytes(32);
  const iv = await crypto.getRandomBytes(BLOCK);
  const encryptionKey = await deriveEncryptionKey(password, salt);
  const plaintext = hexDigits(secretKey);
  try {
    const ciphertext = Buffer.from(applyAesCtr(encryptionKey, iv, plaintext)).toString('base64');
    const mac = macOf(ciphertext, encryptionKey);
    return [bytesToHex(salt), bytesToHex(iv), ciphertext, mac].join(':');
  } finally {
    encryptionKey.fill(0);
    plaintext.fill(0);
  }
}

/** The secret key, which the caller wipes. Rejects with a `KeyTextError` when the password doesn't open it. */
export async function decryptKey(keyText: string, password: Uint8Array): Promise<Uint8Array> {
  const [, salt, iv, ciphertext, mac] = FORMAT.exec(keyText) ?? [];
  if (!salt || !iv || !ciphertext) throw new KeyTextError('Invalid encrypted data format');
  const encryptionKey = await deriveEncryptionKey(password, hexToBytes(salt));
  let plaintext: Uint8Array | undefined;
  try {
    if (macOf(ciphertext, encryptionKey) !== mac) {
      throw new KeyTextError('Data integrity verification failed');
    }
    plaintext = applyAesCtr(encryptionKey, hexToBytes(iv), Buffer.from(ciphertext, 'base64'));
    const secretKey = readHexDigits(plaintext);
    if (!secretKey) throw new KeyTextError('Decryption failed');
    return secretKey;
  } finally {
    encryptionKey.fill(0);
    plaintext?.fill(0);
  }
}

function deriveEncryptionKey(password: Uint8Array, salt: Uint8Array): Promise<Uint8Array> {
  return withErrorContext(
    'Failed to derive encryption key',
    () => pbkdf2Sha256(password, salt, ENCRYPTION_KEY_ITERATIONS, 32),
    AccountStorageError,
  );
}

/** Authenticates the ciphertext as it is written. */
function macOf(ciphertext: string, encryptionKey: Uint8Array): string {
  const mac = startMac(encryptionKey, MAC_KEY_SUFFIX);
  return bytesToHex(mac.update(utf8ToBytes(ciphertext)).digest());
}
