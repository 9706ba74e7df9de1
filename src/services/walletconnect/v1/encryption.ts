import { cbc } from '@noble/ciphers/aes.js';
import { equalBytes } from '@noble/ciphers/utils.js';
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import {
  bytesToHex,
  concatBytes,
  hexToBytes,
  randomBytes,
  utf8ToBytes,
} from '@noble/hashes/utils.js';

import { errorMessage } from '@/utils/errors/errorMessage';

/**
 * Encrypted with AES-256-CBC and authenticated with HMAC-SHA256, with the same key, as the protocol requires. All
 * hexadecimal.
 */
export interface WalletConnectV1Envelope {
  data: string;
  hmac: string;
  iv: string;
}

const authenticate = (key: Uint8Array, data: Uint8Array, iv: Uint8Array) =>
  hmac(sha256, key, concatBytes(data, iv));

export function encryptMessage(text: string, hexKey: string): WalletConnectV1Envelope {
  try {
    const key = hexToBytes(hexKey);
    const iv = randomBytes(16);
    const data = cbc(key, iv).encrypt(utf8ToBytes(text));
    return {
      data: bytesToHex(data),
      hmac: bytesToHex(authenticate(key, data, iv)),
      iv: bytesToHex(iv),
    };
  } catch (cause) {
    throw new Error(`Encryption failed: ${errorMessage(cause)}`, { cause });
  }
}

export function decryptMessage(envelope: WalletConnectV1Envelope, hexKey: string): string {
  try {
    const key = hexToBytes(hexKey);
    const data = hexToBytes(envelope.data);
    const iv = hexToBytes(envelope.iv);
    // Checked before the decryption, with a comparison in constant time
    if (!equalBytes(authenticate(key, data, iv), hexToBytes(envelope.hmac))) {
      throw new Error('HMAC verification failed - message may be tampered');
    }
    return new TextDecoder().decode(cbc(key, iv).decrypt(data));
  } catch (cause) {
    throw new Error(`Decryption failed: ${errorMessage(cause)}`, { cause });
  }
}

export const generateClientId = (): string => bytesToHex(randomBytes(32));
