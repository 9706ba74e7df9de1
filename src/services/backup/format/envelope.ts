import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { Buffer } from 'buffer';

import { crypto } from '@/platform/adapters';
import { pbkdf2Sha256 } from '@/platform/crypto/kdf';
import { BLOCK, applyAesCtr, startMac } from '@/services/keyStore/keys/cipher';
import { processInChunks } from '@/utils/async/processInChunks';
import { BackupError, failingAs } from './BackupError';

/** The whole content of a backup file. Files stay readable only while every constant and step here does. */
export interface BackupEnvelope {
  format: 'zunbackup';
  version: 1;
  salt: string;
  iv: string;
  /** Base64. */
  ciphertext: string;
  /** Over the ciphertext as it is written. */
  hmac: string;
}

export const BACKUP_FORMAT = 'zunbackup';
const ITERATIONS = 100_000;
const TAG_LABEL = 'zunbackup-tag-v1';
/** Whole cipher blocks and whole Base64 groups, few enough to leave a phone's screen moving. */
const PIECE = 3 * 4 * BLOCK * 32;

export function encryptBackup(payload: string, password: string): Promise<BackupEnvelope> {
  return failingAs('Encryption failed', 'ENCRYPTION_FAILED', async () => {
    const salt = await crypto.getRandomBytes(32);
    const iv = await crypto.getRandomBytes(BLOCK);
    const key = await deriveKey(password, salt);
    const plaintext = new TextEncoder().encode(payload);
    try {
      const pieces = await inPieces(plaintext.length, (start, end) => {
        const sealed = applyAesCtr(key, iv, plaintext.subarray(start, end), start / BLOCK);
        return Buffer.from(sealed).toString('base64');
      });
      const ciphertext = pieces.join('');
      return {
        format: BACKUP_FORMAT,
        version: 1,
        salt: bytesToHex(salt),
        iv: bytesToHex(iv),
        ciphertext,
        hmac: await tagOf(ciphertext, key),
      };
    } finally {
      key.fill(0);
      plaintext.fill(0);
    }
  });
}

export function decryptBackup(envelope: BackupEnvelope, password: string): Promise<string> {
  return failingAs('Decryption failed', 'DECRYPTION_FAILED', async () => {
    const { format, version, salt, iv, ciphertext } = envelope;
    if (format !== BACKUP_FORMAT) {
      throw new BackupError('Invalid backup file format', 'INVALID_FILE_FORMAT');
    }
    if (version !== 1) {
      throw new BackupError(`Unsupported backup version: ${version}`, 'VERSION_MISMATCH');
    }
    if (!isHex(salt) || !isHex(iv) || typeof ciphertext !== 'string') throw damaged();
    const key = await findKey(password, envelope);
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

/** Decrypts in place, and wipes the bytes again. */
async function decrypt(bytes: Uint8Array, key: Uint8Array, iv: Uint8Array): Promise<string> {
  try {
    await inPieces(bytes.length, (start, end) => {
      const opened = applyAesCtr(key, iv, bytes.subarray(start, end), start / BLOCK);
      bytes.set(opened, start);
      opened.fill(0);
    });
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch (cause) {
    throw damaged(cause); // the tag does not cover the IV
  } finally {
    bytes.fill(0);
  }
}

/** Keyboards write a letter like "é" as one character or as two, and the file may come from another one. */
async function findKey(password: string, { salt, ciphertext, hmac }: BackupEnvelope) {
  for (const spelling of new Set([
    password,
    password.normalize('NFC'),
    password.normalize('NFD'),
  ])) {
    const key = await deriveKey(spelling, hexToBytes(salt));
    if ((await tagOf(ciphertext, key)) === hmac) return key;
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

async function tagOf(ciphertext: string, key: Uint8Array): Promise<string> {
  const mac = startMac(key, TAG_LABEL);
  const encoder = new TextEncoder();
  await inPieces(ciphertext.length, (start, end) => {
    mac.update(encoder.encode(ciphertext.slice(start, end)));
  });
  return bytesToHex(mac.digest());
}

function inPieces<T>(length: number, work: (start: number, end: number) => T): Promise<T[]> {
  const starts = Array.from({ length: Math.ceil(length / PIECE) }, (_, i) => i * PIECE);
  return processInChunks(starts, (start) => work(start, start + PIECE));
}

const isHex = (text: unknown) => typeof text === 'string' && /^(?:[0-9a-f]{2})+$/i.test(text);

const damaged = (cause?: unknown) => new Error('the file is damaged', { cause });
