import { secureStorage } from '@/platform/adapters';
import { appStorage } from '@/platform/storage/appStorage';
import { taskQueue } from '@/utils/async/taskQueue';
import { parseJson } from '@/utils/json/parseJson';
import { textsIn } from './sessions';

/** The secure store can't list what it holds. A name is noted before its key is written, and dropped after it. */
const NAMES = '@walletconnect_key_names';

const runExclusive = taskQueue();
const readNames = async () => textsIn(parseJson(await appStorage.getItem(NAMES)));
const writeNames = (names: string[]) => appStorage.setItem(NAMES, JSON.stringify(names));

/** The keys with which connections of both versions are encrypted. They are kept nowhere else. */
export const connectionKeys = {
  names: () => runExclusive(readNames),

  get: (name: string) => runExclusive(() => secureStorage.getItem(name)),

  set: (name: string, key: string) =>
    runExclusive(async () => {
      const names = await readNames();
      if (!names.includes(name)) await writeNames([...names, name]);
      await secureStorage.setItem(name, key);
    }),

  delete: (name: string) =>
    runExclusive(async () => {
      await secureStorage.deleteItem(name);
      await writeNames((await readNames()).filter((other) => other !== name));
    }),

  deleteAll: () =>
    runExclusive(async () => {
      for (const name of await readNames()) await secureStorage.deleteItem(name);
      await appStorage.removeItem(NAMES);
    }),
};
