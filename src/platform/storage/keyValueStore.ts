import { openEngine } from './storeEngine';
import type { KeyValueStore } from '@/platform/types';

/**
 * A durable store of texts, opened at its first use.
 *
 * Every write goes through `multiSet` or `multiRemove` of the returned object. A test that stops or
 * fails the app after a certain write replaces these two, for example with `jest.spyOn`.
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
