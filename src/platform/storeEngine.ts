import { SQLiteStorage } from 'expo-sqlite/kv-store';
import type { StoreEngine } from './types';

export function openEngine(name: string): StoreEngine {
  const database = new SQLiteStorage(`${name}.db`);

  // A transaction runs on a connection of its own, and anything that meets it fails as "locked"
  let last: Promise<unknown> = Promise.resolve();
  const inTurn = <T>(task: () => Promise<T>): Promise<T> => {
    const run = last.then(task, task);
    last = run;
    return run;
  };

  return {
    multiGet: (keys) => inTurn(() => database.multiGet([...keys])),
    multiSet: (entries) =>
      inTurn(() => {
        const [first, ...others] = entries;
        return first && others.length === 0
          ? database.setItem(first[0], first[1])
          : database.multiSet(entries.map(([key, value]) => [key, value]));
      }),
    multiRemove: (keys) => inTurn(() => database.multiRemove([...keys])),
    getAllKeys: () => inTurn(() => database.getAllKeys()),
  };
}
