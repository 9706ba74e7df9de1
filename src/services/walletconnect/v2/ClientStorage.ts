import { crypto } from '@/platform/adapters';
import { appStorage } from '@/platform/storage/appStorage';
import { connectionKeys } from '@/services/walletconnect/connectionKeys';
import { taskQueue } from '@/utils/async/taskQueue';
import { parseJson } from '@/utils/json/parseJson';

const PREFIX = '@walletconnect_client/';
const KEY_PREFIX = 'zun_wc_key_';

/** The library's keys by their tags. */
type Keychain = Record<string, string>;

/** Each message that ever came, by its hash. Only the hashes are of use: they tell which ones are repeated. */
const isMessageLog = (name: string) => name.endsWith('//messages');
const isKeychain = (name: string) => name.endsWith('//keychain');
/** A tag may be a stranger's topic, and the secure store takes few characters. */
const keyName = async (tag: string) => KEY_PREFIX + (await crypto.sha256(tag));

const storedNames = async () =>
  (await appStorage.getAllKeys())
    .filter((name) => name.startsWith(PREFIX))
    .map((name) => name.slice(PREFIX.length));

/** Tells without the library, which takes a phone over a second to start. */
export async function hasStoredSessions(): Promise<boolean> {
  const name = (await storedNames()).find((name) => name.endsWith('//session'));
  const sessions = name && parseJson(await appStorage.getItem(`${PREFIX}${name}`));
  return Array.isArray(sessions) && sessions.length > 0;
}

/** Where the library keeps its state: the keys in the secure store, one item each, the rest in the app's. */
export class ClientStorage {
  private readonly runExclusive = taskQueue();
  private storedKeys = new Map<string, string>();
  /** The latest state of what is still to be written. */
  private readonly unwritten = new Map<string, unknown>();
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
        : parseJson<T>(await appStorage.getItem(`${PREFIX}${name}`)),
    );
  }

  /** The library hands over all that it holds at each change, and a dApp can cause many: most are never written. */
  setItem<T>(name: string, value: T): Promise<void> {
    this.unwritten.set(name, value);
    return this.write(async () => {
      if (!this.unwritten.has(name)) return;
      const latest = this.unwritten.get(name);
      this.unwritten.delete(name);
      if (isKeychain(name)) await this.writeKeys(latest as Keychain);
      else await appStorage.setItem(`${PREFIX}${name}`, toText(name, latest));
    });
  }

  removeItem(name: string): Promise<void> {
    this.unwritten.delete(name);
    return this.write(() =>
      isKeychain(name) ? this.writeKeys({}) : appStorage.removeItem(`${PREFIX}${name}`),
    );
  }

  /** Nothing is written once this completes, whatever the library's timers still do. */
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

const toText = (name: string, value: unknown) =>
  JSON.stringify(value, (_, item) => {
    // The library reads a dApp's long numbers as big integers, which JSON refuses
    if (typeof item === 'bigint') return `${item}`;
    return isMessageLog(name) && typeof item === 'string' ? '' : item;
  });
