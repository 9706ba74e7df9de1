import { objectStore } from './indexedDb';
import type { SecureStore } from '@/platform/types';

/**
 * The browser's stand-in for a phone's keystore: values are encrypted with a key that the browser
 * keeps and that no script can export. Without these facilities every call fails: a secret is
 * never written in the clear.
 */
interface Sealed {
  iv: Uint8Array<ArrayBuffer>;
  ciphertext: ArrayBuffer;
}

const values = objectStore('secure');
const keys = objectStore('secure-key');
const KEY_ID = 'key';

let sealingKey: Promise<CryptoKey> | undefined;

export const secureStore: SecureStore = {
  async getItem(key) {
    checkKey(key);
    const sealed: Sealed | undefined = (await values('readonly', (store) => store.get(key))).result;
    if (!sealed) return null;
    const plain = await subtle().decrypt(
      { name: 'AES-GCM', iv: sealed.iv, additionalData: utf8(key) },
      await getSealingKey(),
      sealed.ciphertext,
    );
    return new TextDecoder().decode(plain);
  },

  async setItem(key, value) {
    checkKey(key);
    const iv = crypto.getRandomValues(new Uint8Array(12));
    const ciphertext = await subtle().encrypt(
      { name: 'AES-GCM', iv, additionalData: utf8(key) },
      await getSealingKey(),
      utf8(value),
    );
    await values('readwrite', (store) => store.put({ iv, ciphertext } satisfies Sealed, key));
  },

  async deleteItem(key) {
    checkKey(key);
    await values('readwrite', (store) => store.delete(key));
  },
};

function getSealingKey(): Promise<CryptoKey> {
  sealingKey ??= loadSealingKey();
  sealingKey.catch(() => (sealingKey = undefined));
  return sealingKey;
}

async function loadSealingKey(): Promise<CryptoKey> {
  const read = async (): Promise<CryptoKey | undefined> =>
    (await keys('readonly', (store) => store.get(KEY_ID))).result;
  const existing = await read();
  if (existing) return existing;

  const made = await subtle().generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ]);
  // Another tab may have been first: adding then fails, and its key is the one to use
  await keys('readwrite', (store) => store.add(made, KEY_ID)).catch(() => undefined);
  const kept = await read();
  if (!kept) throw new Error('The browser did not keep the key of the secure store');
  return kept;
}

function subtle(): SubtleCrypto {
  if (!globalThis.crypto?.subtle) {
    throw new Error('Secrets can only be stored on a secure page (https or localhost)');
  }
  return crypto.subtle;
}

// Phones refuse other keys; a browser test has to notice too
function checkKey(key: string): void {
  if (!/^[\w.-]+$/.test(key)) throw new Error(`Invalid key for the secure store: "${key}"`);
}

const utf8 = (text: string) => new TextEncoder().encode(text);
