import { ecb } from '@noble/ciphers/aes.js';
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { toHexDigits } from './hexDigits';

// Any change to these algorithms would make stored keys and backup files unreadable

export const BLOCK = 16;

/**
 * AES-256 in CTR mode, for both encryption and decryption. The counter is only the last 32 bits of the block and wraps
 * around, while libraries use the whole block as the counter. To process long data in parts, pass the index of each
 * part's first block.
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

/** An HMAC-SHA256 with a key derived from the encryption key. Both keys are used as hexadecimal digits. */
export function startMac(encryptionKey: Uint8Array, label: string) {
  const digits = toHexDigits(encryptionKey);
  const keyMaterial = concatBytes(digits, utf8ToBytes(label));
  const macKeyBytes = sha256(keyMaterial);
  const macKey = toHexDigits(macKeyBytes);
  try {
    return hmac.create(sha256, macKey);
  } finally {
    for (const secret of [digits, keyMaterial, macKeyBytes, macKey]) secret.fill(0);
  }
}
