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
 * Encrypts the texts of an account's stored messages. Who wrote to whom, and when, is on the chain for
 * everybody to see; the texts are not, and must not be in the phone's own backups either.
 *
 * The key comes from the messaging key and is kept in the secure store, so stored messages show without
 * a PIN. A phone restored from its backup has lost that copy: the recovery phrase brings it back.
 */
export class MessageCipher {
  private key?: Uint8Array;

  constructor(private readonly owner: string) {}

  /** Nothing until the messaging key has been at hand once. */
  async encrypt(texts: readonly string[]): Promise<string[] | undefined> {
    const key = texts.length > 0 && (await this.findKey());
    if (!key) return texts.length > 0 ? undefined : [];
    return processInChunks(texts, (text) => {
      const nonce = randomBytes(NONCE_BYTES); // one draw for all would exceed what a draw may give
      const sealed = xsalsa20poly1305(key, nonce).encrypt(utf8ToBytes(text));
      return bytesToBase64(concatBytes(nonce, sealed));
    });
  }

  /** Fails with a `MessagesLockedError` while the messaging key is needed for it. */
  async decrypt(sealed: readonly string[]): Promise<string[]> {
    if (sealed.length === 0) return [];
    const key = await this.findKey();
    if (!key) throw new MessagesLockedError();
    const decoder = new TextDecoder();
    return processInChunks(sealed, (text) => {
      const bytes = base64ToBytes(text);
      const box = bytes.slice(NONCE_BYTES);
      return decoder.decode(xsalsa20poly1305(key, bytes.slice(0, NONCE_BYTES)).decrypt(box));
    });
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
