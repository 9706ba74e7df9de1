import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { Buffer } from 'buffer';

import { crypto } from '@/platform/adapters';
import { pbkdf2Sha256 } from '@/platform/crypto/kdf';
import { BLOCK, applyAesCtr, startMac } from '@/services/keyStore/keys/cipher';
import { processInChunks } from '@/utils/async/processInChunks';
import { BackupError, withBackupError } from './BackupError';

/**
 * The content of a backup file, for example {"format": "zunbackup", "version": 1, "salt": "5f1c…", "iv": "a09b…",
 * "ciphertext": "q83v…", "hmac": "77e0…"}. It contains an encrypted `BackupPayload`. Any change to the constants and
 * algorithms here would make existing files unreadable.
 */
export interface BackupEnvelope {
  format: 'zunbackup';
  version: 1;
  salt: string;
  iv: string;
  /** In Base64. */
  ciphertext: string;
  /** Authenticates the ciphertext in its Base64 form. */
  hmac: string;
}

export const BACKUP_FORMAT = 'zunbackup';
const ITERATIONS = 100_000;
const HMAC_LABEL = 'zunbackup-tag-v1';
/** A multiple of the block size and of 3, for Base64, and small enough not to block the phone's UI. */
const CHUNK_BYTES = 3 * 4 * BLOCK * 32;

export function encryptBackup(payload: string, password: string): Promise<BackupEnvelope> {
  return withBackupError('Encryption failed', 'ENCRYPTION_FAILED', async () => {
    const salt = await crypto.getRandomBytes(32);
    const iv = await crypto.getRandomBytes(BLOCK);
    const key = await deriveKey(password, salt);
    const plaintext = new TextEncoder().encode(payload);
    try {
      const chunks = await mapChunks(plaintext.length, (start, end) => {
        const encrypted = applyAesCtr(key, iv, plaintext.subarray(start, end), start / BLOCK);
        return Buffer.from(encrypted).toString('base64');
      });
      const ciphertext = chunks.join('');
      return {
        format: BACKUP_FORMAT,
        version: 1,
        salt: bytesToHex(salt),
        iv: bytesToHex(iv),
        ciphertext,
        hmac: await computeHmac(ciphertext, key),
      };
    } finally {
      key.fill(0);
      plaintext.fill(0);
    }
  });
}

export function decryptBackup(envelope: BackupEnvelope, password: string): Promise<string> {
  return withBackupError('Decryption failed', 'DECRYPTION_FAILED', async () => {
    const { format, version, salt, iv, ciphertext } = envelope;
    if (format !== BACKUP_FORMAT) {
      throw new BackupError('Invalid backup file format', 'INVALID_FILE_FORMAT');
    }
    if (version !== 1) {
      throw new BackupError(`Unsupported backup version: ${version}`, 'VERSION_MISMATCH');
    }
    if (!isHex(salt) || !isHex(iv) || typeof ciphertext !== 'string') throw damagedFileError();
    const key = await findEncryptionKey(password, envelope);
    try {
      const payload = await decrypt(Buffer.from(ciphertext, 'base64'), key, hexToBytes(iv));
      if (payload) return payload;
      throw new BackupError('Decryption failed - invalid result', 'DECRYPTION_FAILED');
    } finally {
      key.fill(0);
    }
  });
}

export const envelopeText = (envelope: BackupEnvelope): string => JSON.stringify(envelope, null, 2);

/** Decrypts in place, and wipes `bytes` afterwards. */
async function decrypt(bytes: Uint8Array, key: Uint8Array, iv: Uint8Array): Promise<string> {
  try {
    await mapChunks(bytes.length, (start, end) => {
      const decrypted = applyAesCtr(key, iv, bytes.subarray(start, end), start / BLOCK);
      bytes.set(decrypted, start);
      decrypted.fill(0);
    });
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch (cause) {
    throw damagedFileError(cause); // the HMAC doesn't include the IV, so a damaged IV is noticed only here
  } finally {
    bytes.fill(0);
  }
}

/**
 * Letters like "é" can be one or two characters, depending on the keyboard, so this tries both forms of the password.
 */
async function findEncryptionKey(password: string, { salt, ciphertext, hmac }: BackupEnvelope) {
  for (const variant of new Set([password, password.normalize('NFC'), password.normalize('NFD')])) {
    const key = await deriveKey(variant, hexToBytes(salt));
    if ((await computeHmac(ciphertext, key)) === hmac) return key;
    key.fill(0);
  }
  const message = 'Integrity check failed - wrong password or corrupted file';
  throw new BackupError(message, 'INTEGRITY_CHECK_FAILED');
}

async function deriveKey(password: string, salt: Uint8Array): Promise<Uint8Array> {
  const bytes = new TextEncoder().encode(password);
  try {
    return await pbkdf2Sha256(bytes, salt, ITERATIONS, 32);
  } finally {
    bytes.fill(0);
  }
}

async function computeHmac(ciphertext: string, key: Uint8Array): Promise<string> {
  const mac = startMac(key, HMAC_LABEL);
  const encoder = new TextEncoder();
  await mapChunks(ciphertext.length, (start, end) => {
    mac.update(encoder.encode(ciphertext.slice(start, end)));
  });
  return bytesToHex(mac.digest());
}

function mapChunks<T>(length: number, work: (start: number, end: number) => T): Promise<T[]> {
  const starts = Array.from({ length: Math.ceil(length / CHUNK_BYTES) }, (_, i) => i * CHUNK_BYTES);
  return processInChunks(starts, (start) => work(start, start + CHUNK_BYTES));
}

const isHex = (text: unknown) => typeof text === 'string' && /^(?:[0-9a-f]{2})+$/i.test(text);

const damagedFileError = (cause?: unknown) => new Error('the file is damaged', { cause });
