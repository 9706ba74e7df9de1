import { sha256 as digest } from '@noble/hashes/sha2.js';
import { bytesToHex, randomBytes, utf8ToBytes } from '@noble/hashes/utils.js';

export const crypto = {
  getRandomBytes: async (count: number): Promise<Uint8Array> => randomBytes(count),

  randomUUID(): string {
    const bytes = randomBytes(16);
    bytes[6] = (bytes[6]! & 0x0f) | 0x40; // version 4: random
    bytes[8] = (bytes[8]! & 0x3f) | 0x80; // the variant of RFC 9562
    return bytesToHex(bytes).replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, '$1-$2-$3-$4-$5');
  },

  /**
   * The digest of the UTF-8 text as 64 lower-case hexadecimal digits. Stored account keys are encrypted with keys
   * derived from this text, so its format must never change.
   */
  sha256: async (text: string): Promise<string> => bytesToHex(digest(utf8ToBytes(text))),
};
