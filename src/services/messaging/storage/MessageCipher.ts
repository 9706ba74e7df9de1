import { xsalsa20poly1305 } from '@noble/ciphers/salsa.js';
import { sha512 } from '@noble/hashes/sha2.js';
import { clean, concatBytes, randomBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base64ToBytes, bytesToBase64 } from 'algosdk';

import { secureStorage } from '@/platform/adapters';
import { getCachedKeyPair, type MessagingKeyPair } from '@/services/keyStore/messagingKeys';
import { processInChunks } from '@/utils/async/processInChunks';
import { getStorageKeys } from './messageStorage';

const KEY_BYTES = 32;
const NONCE_BYTES = 24;
const KDF_DOMAIN = 'zun-msg-store';

export class MessagesLockedError extends Error {
  override name = 'MessagesLockedError';
  override message = 'The messages stored on this phone open with the PIN.';
}

/**
 * Encrypts the texts of an account's stored messages, so that the phone's own backups don't contain them in clear.
 * Senders, recipients and times are public on the chain anyway.
 *
 * The key is derived from the messaging key and kept in the secure store, so that stored messages can be shown without
 * a PIN. A phone that is restored from its backup doesn't have this copy, and derives it again when the messaging key
 * is available.
 */
export class MessageCipher {
  private key?: Uint8Array;

  constructor(private readonly owner: string) {}

  /** Undefined if there is no key yet, because the messaging key was never available. */
  async encrypt(texts: readonly string[]): Promise<string[] | undefined> {
    const key = texts.length > 0 && (await this.findKey());
    if (!key) return texts.length > 0 ? undefined : [];
    return processInChunks(texts, (text) => {
      const nonce = randomBytes(NONCE_BYTES); // not one call for all texts, as the length of random data is limited
      const ciphertext = xsalsa20poly1305(key, nonce).encrypt(utf8ToBytes(text));
      return bytesToBase64(concatBytes(nonce, ciphertext));
    });
  }

  /** Rejects with a `MessagesLockedError` if the key must first be derived from the messaging key. */
  async decrypt(encrypted: readonly string[]): Promise<string[]> {
    return encrypted.length === 0 ? [] : processInChunks(encrypted, await this.getDecryption());
  }

  /** Returns a function that decrypts a text. Rejects like `decrypt`. */
  async getDecryption(): Promise<(encrypted: string) => string> {
    const key = await this.findKey();
    if (!key) throw new MessagesLockedError();
    const decoder = new TextDecoder();
    return (text) => {
      const bytes = base64ToBytes(text);
      const ciphertext = bytes.slice(NONCE_BYTES);
      return decoder.decode(xsalsa20poly1305(key, bytes.slice(0, NONCE_BYTES)).decrypt(ciphertext));
    };
  }

  private async findKey(): Promise<Uint8Array | undefined> {
    if (this.key) return this.key;
    const { textKey } = getStorageKeys(this.owner);
    const stored = await secureStorage.getItem(textKey);
    if (stored) return (this.key = base64ToBytes(stored));
    const pair = getCachedKeyPair(this.owner);
    if (!pair) return undefined;
    const key = deriveTextKey(pair);
    await secureStorage.setItem(textKey, bytesToBase64(key));
    return (this.key = key);
  }
}

function deriveTextKey({ secretKey }: MessagingKeyPair): Uint8Array {
  const input = concatBytes(utf8ToBytes(KDF_DOMAIN), secretKey);
  const digest = sha512(input);
  const key = digest.slice(0, KEY_BYTES);
  clean(input, digest);
  return key;
}
