import type { SecureStore, StoreEngine } from '@/platform/types';

/** The device's stores in memory, for component tests. They are empty in every test file. */
export function openEngine(_name: string, entries = new Map<string, string>()): StoreEngine {
  return {
    multiGet: async (keys) => keys.map((key) => [key, entries.get(key) ?? null]),
    multiSet: async (added) => added.forEach(([key, value]) => entries.set(key, value)),
    multiRemove: async (keys) => keys.forEach((key) => entries.delete(key)),
    getAllKeys: async () => [...entries.keys()],
  };
}

const secrets = new Map<string, string>();

export const secureStore: SecureStore = {
  getItem: async (key) => secrets.get(key) ?? null,
  setItem: async (key, value) => void secrets.set(key, value),
  deleteItem: async (key) => void secrets.delete(key),
};
