import { objectStore } from './indexedDb';
import type { StoreEngine } from '@/platform/types';

export function openEngine(name: string): StoreEngine {
  const entriesOf = objectStore(name);

  return {
    async multiGet(keys) {
      const requests = await entriesOf('readonly', (store) => keys.map((key) => store.get(key)));
      return keys.map((key, i) => [key, requests[i]?.result ?? null]);
    },
    async multiSet(entries) {
      await entriesOf('readwrite', (store) => {
        for (const [key, value] of entries) store.put(value, key);
      });
    },
    async multiRemove(keys) {
      await entriesOf('readwrite', (store) => {
        for (const key of keys) store.delete(key);
      });
    },
    async getAllKeys() {
      return (await entriesOf('readonly', (store) => store.getAllKeys())).result as string[];
    },
  };
}
