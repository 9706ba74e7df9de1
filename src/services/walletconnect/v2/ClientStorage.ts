import { crypto } from '@/platform/adapters';
import { generalStorage } from '@/platform/storage/generalStorage';
import { connectionKeys } from '@/services/walletconnect/connectionKeys';
import { taskQueue } from '@/utils/async/taskQueue';
import { parseJson } from '@/utils/json/parseJson';

const PREFIX = '@walletconnect_client/';
const KEY_PREFIX = 'zun_wc_key_';

/** The library's encryption keys by tag. */
type Keychain = Record<string, string>;

/** All received messages by their hash. Only the hashes are needed, to recognise repeated messages. */
const isMessageLog = (name: string) => name.endsWith('//messages');
/** All requests of the last month. Only the methods of those without an answer are needed. */
const isRequestLog = (name: string) => name.endsWith('//history');
const isKeychain = (name: string) => name.endsWith('//keychain');
/** Hashed, as a tag can be a topic chosen by a dApp, and the secure storage allows only some characters in names. */
const keyName = async (tag: string) => KEY_PREFIX + (await crypto.sha256(tag));

const storedNames = async () =>
  (await generalStorage.getAllKeys())
    .filter((name) => name.startsWith(PREFIX))
    .map((name) => name.slice(PREFIX.length));

/** Reads the storage directly, as the library takes more than a second to start on a phone. */
export async function hasStoredSessions(): Promise<boolean> {
  const name = (await storedNames()).find((name) => name.endsWith('//session'));
  const sessions = name && parseJson(await generalStorage.getItem(`${PREFIX}${name}`));
  return Array.isArray(sessions) && sessions.length > 0;
}

/** The library's storage: each key is an item in the secure storage, and everything else is in the app's storage. */
export class ClientStorage {
  private readonly runExclusive = taskQueue();
  private storedKeys = new Map<string, string>();
  /** The latest values that haven't been written yet. */
  private readonly pendingWrites = new Map<string, unknown>();
  isClosed = false;

  getKeys = storedNames;

  async getEntries<T>(): Promise<[string, T][]> {
    const names = await storedNames();
    return Promise.all(names.map(async (name) => [name, (await this.getItem<T>(name))!]));
  }

  getItem<T>(name: string): Promise<T | undefined> {
    return this.runExclusive(async () =>
      isKeychain(name)
        ? ((await this.readKeys()) as T)
        : parseJson<T>(
            await generalStorage.getItem(`${PREFIX}${name}`),
            undefined,
            endInvalidExpiry,
          ),
    );
  }

  /** The library sets the whole state after each change, and dApps can cause many. Only the latest one is written. */
  setItem<T>(name: string, value: T): Promise<void> {
    this.pendingWrites.set(name, value);
    return this.write(async () => {
      if (!this.pendingWrites.has(name)) return;
      const latest = this.pendingWrites.get(name);
      this.pendingWrites.delete(name);
      if (isKeychain(name)) await this.writeKeys(latest as Keychain);
      else await generalStorage.setItem(`${PREFIX}${name}`, toText(name, latest));
    });
  }

  removeItem(name: string): Promise<void> {
    this.pendingWrites.delete(name);
    return this.write(() =>
      isKeychain(name) ? this.writeKeys({}) : generalStorage.removeItem(`${PREFIX}${name}`),
    );
  }

  /** After this resolves nothing is written, even if the library's timers are still running. */
  async close(): Promise<void> {
    this.isClosed = true;
    await this.runExclusive(async () => this.storedKeys.clear());
  }

  private write(work: () => Promise<void>): Promise<void> {
    return this.runExclusive(async () => {
      if (!this.isClosed) await work();
    });
  }

  private async readKeys(): Promise<Keychain> {
    for (const name of await connectionKeys.names()) {
      if (!name.startsWith(KEY_PREFIX)) continue;
      const entry = parseJson<[string, string]>(await connectionKeys.get(name));
      if (entry) this.storedKeys.set(...entry);
    }
    return Object.fromEntries(this.storedKeys);
  }

  private async writeKeys(keychain: Keychain): Promise<void> {
    for (const [tag, key] of Object.entries(keychain)) {
      if (this.storedKeys.get(tag) === key) continue;
      await connectionKeys.set(await keyName(tag), JSON.stringify([tag, key]));
      this.storedKeys.set(tag, key);
    }
    for (const tag of [...this.storedKeys.keys()]) {
      if (Object.hasOwn(keychain, tag)) continue;
      await connectionKeys.delete(await keyName(tag));
      this.storedKeys.delete(tag);
    }
  }
}

/** Earlier versions of the app stored whatever a dApp had sent as an expiry, and the library fails for objects at each start. */
const endInvalidExpiry = (key: string, value: unknown) =>
  ['expiry', 'expiryTimestamp'].includes(key) && typeof value === 'object' ? 0 : value;

const toText = (name: string, value: unknown) =>
  JSON.stringify(value, (key, item) => {
    if (isRequestLog(name)) {
      if (key === 'params') return null;
      if (Array.isArray(item)) return item.filter(({ response }) => !response);
    }
    return isMessageLog(name) && typeof item === 'string' ? '' : item;
  });
