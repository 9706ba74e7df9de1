import { objectStore } from './indexedDb';
import type { SecureStore } from '@/platform/types';

/** Values are encrypted with a key that the browser stores and that no script can export. */
interface EncryptedValue {
  iv: Uint8Array<ArrayBuffer>;
  ciphertext: ArrayBuffer;
}

const values = objectStore('secure');
const keys = objectStore('secure-key');
const KEY_ID = 'key';

let encryptionKey: Promise<CryptoKey> | undefined;

export const secureStore: SecureStore = {
  async getItem(key) {
    checkKey(key);
    const encrypted: EncryptedValue | undefined = (
      await values('readonly', (store) => store.get(key))
    ).result;
    if (!encrypted) return null;
    const plain = await subtle().decrypt(
      { name: 'AES-GCM', iv: encrypted.iv, additionalData: utf8(key) },
      await getEncryptionKey(),
      encrypted.ciphertext,
    );
    return new TextDecoder().decode(plain);
  },

  async setItem(key, value) {
    checkKey(key);
    const iv = crypto.getRandomValues(new Uint8Array(12));
    const ciphertext = await subtle().encrypt(
      { name: 'AES-GCM', iv, additionalData: utf8(key) },
      await getEncryptionKey(),
      utf8(value),
    );
    await values('readwrite', (store) =>
      store.put({ iv, ciphertext } satisfies EncryptedValue, key),
    );
  },

  async deleteItem(key) {
    checkKey(key);
    await values('readwrite', (store) => store.delete(key));
  },
};

function getEncryptionKey(): Promise<CryptoKey> {
  encryptionKey ??= loadEncryptionKey();
  encryptionKey.catch(() => (encryptionKey = undefined));
  return encryptionKey;
}

async function loadEncryptionKey(): Promise<CryptoKey> {
  const read = async (): Promise<CryptoKey | undefined> =>
    (await keys('readonly', (store) => store.get(KEY_ID))).result;
  const existing = await read();
  if (existing) return existing;

  const created = await subtle().generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ]);
  // If another tab has stored a key meanwhile, adding fails, and that key is used
  await keys('readwrite', (store) => store.add(created, KEY_ID)).catch(() => undefined);
  const stored = await read();
  if (!stored) throw new Error('The browser did not keep the key of the secure store');
  return stored;
}

function subtle(): SubtleCrypto {
  if (!globalThis.crypto?.subtle) {
    throw new Error('Secrets can only be stored on a secure page (https or localhost)');
  }
  return crypto.subtle;
}

// Phones accept no other keys, so browser tests must fail as well
function checkKey(key: string): void {
  if (!/^[\w.-]+$/.test(key)) throw new Error(`Invalid key for the secure store: "${key}"`);
}

const utf8 = (text: string) => new TextEncoder().encode(text);
