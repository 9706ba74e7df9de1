import { ecb } from '@noble/ciphers/aes.js';
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { hexDigits } from './hexDigits';

// Stored keys and backup files can only be read while every step here stays as it is

export const BLOCK = 16;

/**
 * AES-256 in CTR mode, which encrypts and decrypts alike. Only the last 32 bits of the counter block count
 * up, wrapping within themselves; libraries carry into the bits before them. A later piece of a long text
 * names the block it starts at.
 */
export function applyAesCtr(
  key: Uint8Array,
  iv: Uint8Array,
  data: Uint8Array,
  firstBlock = 0,
): Uint8Array {
  if (iv.length !== BLOCK) throw new Error('The IV must have 16 bytes');
  const counters = new Uint8Array(Math.ceil(data.length / BLOCK) * BLOCK);
  const view = new DataView(counters.buffer);
  for (let at = 0; at < counters.length; at += BLOCK) {
    counters.set(iv, at);
    view.setUint32(at + 12, view.getUint32(at + 12) + firstBlock + at / BLOCK);
  }
  const stream = ecb(key, { disablePadding: true }).encrypt(counters);
  const result = new Uint8Array(data.length);
  for (let i = 0; i < data.length; i++) result[i] = data[i]! ^ stream[i]!;
  stream.fill(0);
  return result;
}

/** An HMAC-SHA256 whose key comes from the cipher's. Both times the digits of a key count, not its bytes. */
export function startMac(encryptionKey: Uint8Array, label: string) {
  const digits = hexDigits(encryptionKey);
  const keyMaterial = concatBytes(digits, utf8ToBytes(label));
  const macKeyBytes = sha256(keyMaterial);
  const macKey = hexDigits(macKeyBytes);
  try {
    return hmac.create(sha256, macKey);
  } finally {
    for (const secret of [digits, keyMaterial, macKeyBytes, macKey]) secret.fill(0);
  }
}
