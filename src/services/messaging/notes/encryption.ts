import { xsalsa20poly1305 } from '@noble/ciphers/salsa.js';
import { x25519 } from '@noble/curves/ed25519.js';
import { sha512 } from '@noble/hashes/sha2.js';
import { clean, concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base64ToBytes, bytesToBase64 } from 'algosdk';

import { crypto } from '@/platform/crypto/crypto';
import { KDF_DOMAIN_SHARED_SECRET, MAX_MESSAGE_LENGTH } from '@/services/model/messagingConstants';
import { assertLength, type MessagePayloadV2 } from './messageNotes';

const KEY_BYTES = 32;
const NONCE_BYTES = 24;

const generateNonce = () => crypto.getRandomBytes(NONCE_BYTES);

/** Only the recipient can decrypt the result, not even the sender. */
export async function encryptMessageV2(
  text: string,
  senderPublicKey: Uint8Array,
  recipientKey: Uint8Array,
): Promise<MessagePayloadV2> {
  if (text.length > MAX_MESSAGE_LENGTH)
    throw new Error(`Message too long: ${text.length} characters (max ${MAX_MESSAGE_LENGTH})`);
  assertLength('recipient messaging public key', recipientKey, KEY_BYTES);

  const nonce = await generateNonce();
  const ephemeralSecret = await crypto.getRandomBytes(KEY_BYTES);
  try {
    const ephemeralKey = x25519.getPublicKey(ephemeralSecret);
    const sharedSecret = x25519.getSharedSecret(ephemeralSecret, recipientKey);
    const key = deriveEncryptionKey(sharedSecret, ephemeralKey, recipientKey);
    const ciphertext = xsalsa20poly1305(key, nonce).encrypt(utf8ToBytes(text));
    clean(sharedSecret, key);
    return {
      v: 2,
      from: bytesToBase64(senderPublicKey),
      epk: bytesToBase64(ephemeralKey),
      n: bytesToBase64(nonce),
      c: bytesToBase64(ciphertext),
      t: Date.now(),
    };
  } finally {
    clean(ephemeralSecret);
  }
}

/** Pass `publicKey` when decrypting many notes: deriving it from the secret key each time is slow on a phone. */
export function decryptMessageV2(
  payload: MessagePayloadV2,
  secretKey: Uint8Array,
  publicKey?: Uint8Array,
): string {
  if (payload.v !== 2) throw new Error(`Invalid payload version: expected 2, got ${payload.v}`);
  assertLength('secret key', secretKey, KEY_BYTES);
  const ephemeralKey = base64ToBytes(payload.epk);
  const nonce = base64ToBytes(payload.n);
  const ciphertext = base64ToBytes(payload.c);
  assertLength('ephemeral public key', ephemeralKey, KEY_BYTES);
  assertLength('nonce', nonce, NONCE_BYTES);

  let key: Uint8Array | undefined;
  try {
    const ownKey = publicKey ?? x25519.getPublicKey(secretKey);
    const sharedSecret = x25519.getSharedSecret(secretKey, ephemeralKey);
    key = deriveEncryptionKey(sharedSecret, ephemeralKey, ownKey);
    clean(sharedSecret);
    return new TextDecoder().decode(xsalsa20poly1305(key, nonce).decrypt(ciphertext));
  } catch (cause) {
    throw new Error('Decryption failed - message may be corrupted or tampered', { cause });
  } finally {
    key?.fill(0);
  }
}

function deriveEncryptionKey(
  sharedSecret: Uint8Array,
  ephemeralKey: Uint8Array,
  recipientKey: Uint8Array,
): Uint8Array {
  const label = utf8ToBytes(KDF_DOMAIN_SHARED_SECRET);
  const input = concatBytes(label, sharedSecret, ephemeralKey, recipientKey);
  const digest = sha512(input);
  const key = digest.slice(0, KEY_BYTES);
  clean(input, digest);
  return key;
}

/** With a key of small order the shared secret is always the same and known to everybody. The library rejects them. */
export function hasSmallOrder(publicKey: Uint8Array): boolean {
  try {
    x25519.getSharedSecret(new Uint8Array(KEY_BYTES).fill(1), publicKey);
    return false;
  } catch {
    return true;
  }
}
