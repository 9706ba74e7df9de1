import * as Keystore from 'expo-secure-store';
import type { SecureStore } from '@/platform/types';
import { explainFullStorage } from './explainFullStorage';

const options = { keychainAccessible: Keystore.WHEN_UNLOCKED_THIS_DEVICE_ONLY };

export const secureStore: SecureStore = {
  getItem: (key) => Keystore.getItemAsync(key, options),
  setItem: (key, value) => explainFullStorage(() => Keystore.setItemAsync(key, value, options)),
  deleteItem: (key) => explainFullStorage(() => Keystore.deleteItemAsync(key, options)),
};
