import { openEngine } from './storeEngine';
import type { KeyValueStore } from '@/platform/types';

/**
 * A persistent store of texts. Every write calls `multiSet` or `multiRemove` of the returned object, so that a test can
 * replace them (for example with `jest.spyOn`) to make a certain write fail.
 */
export function keyValueStore(name: string): KeyValueStore {
  const store: KeyValueStore = {
    ...openEngine(name),
    getItem: async (key) => (await store.multiGet([key]))[0]?.[1] ?? null,
    setItem: (key, value) => store.multiSet([[key, value]]),
    removeItem: (key) => store.multiRemove([key]),
  };
  return store;
}
