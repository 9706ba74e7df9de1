import { SQLiteStorage } from 'expo-sqlite/kv-store';
import type { StoreEngine } from '@/platform/types';
import { taskQueue } from '@/utils/async/taskQueue';
import { explainFullStorage } from './explainFullStorage';

export function openEngine(name: string): StoreEngine {
  const database = new SQLiteStorage(`${name}.db`);

  // Transactions use a separate connection, and anything that runs at the same time fails with "database is locked"
  const runExclusive = taskQueue();
  const write = (work: () => Promise<void>) => runExclusive(() => explainFullStorage(work));

  return {
    multiGet: (keys) => runExclusive(() => database.multiGet([...keys])),
    multiSet: (entries) =>
      write(() => {
        const [first, ...others] = entries;
        return first && others.length === 0
          ? database.setItem(first[0], first[1])
          : database.multiSet(entries.map(([key, value]) => [key, value]));
      }),
    multiRemove: (keys) => write(() => database.multiRemove([...keys])),
    getAllKeys: () => runExclusive(() => database.getAllKeys()),
  };
}
