import { objectStore } from './indexedDb';
import type { StoreEngine } from '@/platform/types';

export function openEngine(name: string): StoreEngine {
  const transact = objectStore(name);

  return {
    async multiGet(keys) {
      const requests = await transact('readonly', (store) => keys.map((key) => store.get(key)));
      return keys.map((key, i) => [key, requests[i]?.result ?? null]);
    },
    async multiSet(entries) {
      await transact('readwrite', (store) => {
        for (const [key, value] of entries) store.put(value, key);
      });
    },
    async multiRemove(keys) {
      await transact('readwrite', (store) => {
        for (const key of keys) store.delete(key);
      });
    },
    async getAllKeys() {
      return (await transact('readonly', (store) => store.getAllKeys())).result as string[];
    },
  };
}
