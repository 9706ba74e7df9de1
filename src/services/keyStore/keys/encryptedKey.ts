import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { Buffer } from 'buffer';
import { crypto } from '@/platform/adapters';
import { pbkdf2Sha256 } from '@/platform/crypto/kdf';
import { AccountStorageError } from '@/services/model/errors';
import { withErrorContext } from '@/utils/errors/withErrorContext';
import { BLOCK, applyAesCtr, startMac } from './cipher';
import { toHexDigits, parseHexDigits } from './hexDigits';

/**
 * The format of a stored secret key is salt ":" IV ":" ciphertext ":" MAC. Any change to the constants or algorithms
 * here would make stored keys unreadable.
 */
const ENCRYPTION_KEY_ITERATIONS = 10_000;
const MAC_KEY_SUFFIX = '_zun_hmac';
const FORMAT = /^((?:[0-9a-f]{2})+):([0-9a-f]{32}):([^:]+):([^:]+)$/i;

/** The encrypted key is damaged, or it was encrypted with another password. */
export class KeyDecryptionError extends Error {}

export async function encryptKey(secretKey: Uint8Array, password: Uint8Array): Promise<string> {
  const salt = await crypto.getRandomBytes(32);
  const iv = await crypto.getRandomBytes(BLOCK);
  const encryptionKey = await deriveEncryptionKey(password, salt);
  const plaintext = toHexDigits(secretKey);
  try {
    const ciphertext = Buffer.from(applyAesCtr(encryptionKey, iv, plaintext)).toString('base64');
    const mac = macOf(ciphertext, encryptionKey);
    return [bytesToHex(salt), bytesToHex(iv), ciphertext, mac].join(':');
  } finally {
    encryptionKey.fill(0);
    plaintext.fill(0);
  }
}

/** Returns the secret key, which the caller must wipe. Rejects with a `KeyDecryptionError` if the password is wrong. */
export async function decryptKey(encryptedKey: string, password: Uint8Array): Promise<Uint8Array> {
  const [, salt, iv, ciphertext, mac] = FORMAT.exec(encryptedKey) ?? [];
  if (!salt || !iv || !ciphertext) throw new KeyDecryptionError('Invalid encrypted data format');
  const encryptionKey = await deriveEncryptionKey(password, hexToBytes(salt));
  let plaintext: Uint8Array | undefined;
  try {
    if (macOf(ciphertext, encryptionKey) !== mac) {
      throw new KeyDecryptionError('Data integrity verification failed');
    }
    plaintext = applyAesCtr(encryptionKey, hexToBytes(iv), Buffer.from(ciphertext, 'base64'));
    const secretKey = parseHexDigits(plaintext);
    if (!secretKey) throw new KeyDecryptionError('Decryption failed');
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

/** Authenticates the ciphertext in its Base64 form. */
function macOf(ciphertext: string, encryptionKey: Uint8Array): string {
  const mac = startMac(encryptionKey, MAC_KEY_SUFFIX);
  return bytesToHex(mac.update(utf8ToBytes(ciphertext)).digest());
}
