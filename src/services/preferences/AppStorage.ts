import { appStorage } from '@/platform/storage/appStorage';
import type { NetworkId } from '@/services/network/networks';

/** Minutes without activity after which the app locks. */
type PinTimeout = number | 'never';

const keys = {
  SELECTED_NETWORK: 'zun_selected_network',
  PIN_TIMEOUT_MINUTES: 'zun_pin_timeout_minutes',
  CUSTOM_PIN_TIMEOUT: 'zun_custom_pin_timeout',
} as const;

async function change(failure: string, work: () => Promise<void>): Promise<void> {
  try {
    await work();
  } catch (error) {
    console.error(failure, error);
    throw error;
  }
}

async function read(key: string, failure: string): Promise<string | null> {
  try {
    return await appStorage.getItem(key);
  } catch (error) {
    console.error(failure, error);
    return null;
  }
}

function minutes(text: string | null): number | null {
  const value = Number.parseInt(text ?? '', 10);
  return Number.isNaN(value) ? null : value;
}

/**
 * A few choices of the user, as plain texts that the backup reads and writes too. A read that fails
 * finds nothing; a write that fails tells its caller.
 */
export const AppStorage = {
  keys,

  saveSelectedNetwork: (networkId: NetworkId) =>
    change('Failed to save selected network:', () =>
      appStorage.setItem(keys.SELECTED_NETWORK, networkId),
    ),
  getSelectedNetwork: () => read(keys.SELECTED_NETWORK, 'Failed to retrieve selected network:'),
  clearSelectedNetwork: () =>
    change('Failed to clear selected network:', () => appStorage.removeItem(keys.SELECTED_NETWORK)),

  /** A copy: the lock obeys the setting kept with the PIN. */
  savePinTimeout: (timeout: PinTimeout) =>
    change('Failed to save PIN timeout:', () =>
      appStorage.setItem(keys.PIN_TIMEOUT_MINUTES, String(timeout)),
    ),
  getPinTimeout: async (): Promise<PinTimeout | null> => {
    const text = await read(keys.PIN_TIMEOUT_MINUTES, 'Failed to retrieve PIN timeout:');
    return text === 'never' ? text : minutes(text);
  },

  saveCustomPinTimeout: (timeout: number) =>
    change('Failed to save custom PIN timeout:', () =>
      appStorage.setItem(keys.CUSTOM_PIN_TIMEOUT, String(timeout)),
    ),
  getCustomPinTimeout: async (): Promise<number | null> =>
    minutes(await read(keys.CUSTOM_PIN_TIMEOUT, 'Failed to retrieve custom PIN timeout:')),

  clearPinTimeoutPreferences: () =>
    change('Failed to clear PIN timeout preferences:', () =>
      appStorage.multiRemove([keys.PIN_TIMEOUT_MINUTES, keys.CUSTOM_PIN_TIMEOUT]),
    ),
};
