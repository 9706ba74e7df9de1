import { sha512_256 } from '@noble/hashes/sha2.js';

const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567';
const KEY_BYTES = 32;
const CHECKSUM_BYTES = 4;
const ADDRESS_LENGTH = 58;

/** The account address of a 32-byte public key (or of any other 32 bytes that are written as an address). */
export function encodeAddress(publicKey: Uint8Array): string {
  if (publicKey.length !== KEY_BYTES) throw new Error('A public key has 32 bytes');
  const bytes = new Uint8Array(KEY_BYTES + CHECKSUM_BYTES);
  bytes.set(publicKey);
  bytes.set(checksum(publicKey), KEY_BYTES);
  return toBase32(bytes);
}

/** Undefined when the text is not a valid address. */
export function addressToPublicKey(address: string): Uint8Array | undefined {
  if (typeof address !== 'string' || address.length !== ADDRESS_LENGTH) return undefined;
  const publicKey = fromBase32(address)?.slice(0, KEY_BYTES);
  // Encoding it again checks the checksum and the unused bits of the last letter at once
  return publicKey && encodeAddress(publicKey) === address ? publicKey : undefined;
}

/** Does not need `algosdk`, which takes too long to load at start-up. */
export function isValidAddress(address: string): boolean {
  return addressToPublicKey(address) !== undefined;
}

function checksum(publicKey: Uint8Array): Uint8Array {
  return sha512_256(publicKey).slice(-CHECKSUM_BYTES);
}

/** Upper case and without padding, as addresses and transaction ids are written. */
export function toBase32(bytes: Uint8Array): string {
  let text = '';
  let value = 0;
  let bits = 0;
  for (const byte of bytes) {
    value = (value << 8) | byte;
    for (bits += 8; bits >= 5; bits -= 5) text += ALPHABET[(value >>> (bits - 5)) & 31];
    value &= 31;
  }
  return bits > 0 ? text + ALPHABET[(value << (5 - bits)) & 31] : text;
}

function fromBase32(text: string): Uint8Array | undefined {
  const bytes = new Uint8Array(Math.floor((text.length * 5) / 8));
  let value = 0;
  let bits = 0;
  let length = 0;
  for (const letter of text) {
    const digit = ALPHABET.indexOf(letter);
    if (digit < 0) return undefined;
    value = (value << 5) | digit;
    bits += 5;
    if (bits >= 8) {
      bits -= 8;
      bytes[length++] = (value >>> bits) & 255;
      value &= 255;
    }
  }
  return bytes;
}
