import { secureStorage } from '@/platform/adapters';
import { generalStorage } from '@/platform/storage/generalStorage';
import { taskQueue } from '@/utils/async/taskQueue';
import { parseJson } from '@/utils/json/parseJson';
import { filterStrings } from './sessions';

/**
 * The names of all keys, as the secure storage can't list them. A name is added before its key is written, and removed
 * after the key, so that no key is ever without a name here.
 */
const NAMES = '@walletconnect_key_names';

const runExclusive = taskQueue();
const readNames = async () => filterStrings(parseJson(await generalStorage.getItem(NAMES)));
const writeNames = (names: string[]) => generalStorage.setItem(NAMES, JSON.stringify(names));

/** The encryption keys of the connections, for both versions. They are stored nowhere else. */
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
      await generalStorage.removeItem(NAMES);
    }),
};
