import { ecb } from '@noble/ciphers/aes.js';
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, concatBytes, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { Buffer } from 'buffer';
import { crypto } from '@/platform/adapters';
import { pbkdf2Sha256 } from '@/platform/crypto/kdf';
import { AccountStorageError } from '@/services/model/errors';
import { naming } from '@/utils/errors/naming';
import { hexDigits, readHexDigits } from './hexDigits';

/**
 * The text in which a secret key is stored: salt ":" IV ":" ciphertext ":" MAC. Stored keys can only be
 * read while every constant and every step here stays as it is.
 */
const ENCRYPTION_KEY_ITERATIONS = 10_000;
const MAC_KEY_SUFFIX = utf8ToBytes('_zun_hmac');
const BLOCK = 16;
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
  return naming(
    'Failed to derive encryption key',
    () => pbkdf2Sha256(password, salt, ENCRYPTION_KEY_ITERATIONS, 32),
    AccountStorageError,
  );
}

/** Authenticates the ciphertext as it is written. Both keys of the MAC are the digits of a key, not its bytes. */
function macOf(ciphertext: string, encryptionKey: Uint8Array): string {
  const digits = hexDigits(encryptionKey);
  const keyMaterial = concatBytes(digits, MAC_KEY_SUFFIX);
  const macKeyBytes = sha256(keyMaterial);
  const macKey = hexDigits(macKeyBytes);
  try {
    return bytesToHex(hmac(sha256, macKey, utf8ToBytes(ciphertext)));
  } finally {
    for (const secret of [digits, keyMaterial, macKeyBytes, macKey]) secret.fill(0);
  }
}

/**
 * AES-256 in CTR mode, which encrypts and decrypts alike. Only the last 32 bits of the counter block count
 * up, wrapping within themselves; libraries carry into the bits before them.
 */
function applyAesCtr(key: Uint8Array, iv: Uint8Array, data: Uint8Array): Uint8Array {
  const counters = new Uint8Array(Math.ceil(data.length / BLOCK) * BLOCK);
  const view = new DataView(counters.buffer);
  for (let at = 0; at < counters.length; at += BLOCK) {
    counters.set(iv, at);
    view.setUint32(at + 12, view.getUint32(at + 12) + at / BLOCK);
  }
  const stream = ecb(key, { disablePadding: true }).encrypt(counters);
  const result = data.map((byte, i) => byte ^ stream[i]!);
  stream.fill(0);
  return result;
}
