import { type Setting, removeSettings } from '@/platform/storage/setting';
import type { PinTimeout } from '@/services/keyStore/records/records';
import type { NetworkId } from '@/services/network/networks';
import { settings } from './settings';

const keys = {
  SELECTED_NETWORK: settings.network,
  PIN_TIMEOUT_MINUTES: settings.pinTimeoutCopy,
  CUSTOM_PIN_TIMEOUT: settings.customPinTimeout,
};

async function change(failure: string, work: () => Promise<void>): Promise<void> {
  try {
    await work();
  } catch (error) {
    console.error(failure, error);
    throw error;
  }
}

async function read<T>(stored: Setting<T>, failure: string): Promise<T | null> {
  try {
    return (await stored.load()) ?? null;
  } catch (error) {
    console.error(failure, error);
    return null;
  }
}

/** Some of the user's settings. A failed read returns null, and a failed write rejects. */
export const AppStorage = {
  saveSelectedNetwork: (networkId: NetworkId) =>
    change('Failed to save selected network:', () => keys.SELECTED_NETWORK.save(networkId)),
  getSelectedNetwork: () => read(keys.SELECTED_NETWORK, 'Failed to retrieve selected network:'),
  clearSelectedNetwork: () =>
    change('Failed to clear selected network:', () => keys.SELECTED_NETWORK.remove()),

  /** Only a copy: the lock uses the timeout that is stored with the PIN. */
  savePinTimeout: (timeout: PinTimeout) =>
    change('Failed to save PIN timeout:', () => keys.PIN_TIMEOUT_MINUTES.save(timeout)),
  getPinTimeout: () => read(keys.PIN_TIMEOUT_MINUTES, 'Failed to retrieve PIN timeout:'),

  saveCustomPinTimeout: (timeout: number) =>
    change('Failed to save custom PIN timeout:', () => keys.CUSTOM_PIN_TIMEOUT.save(timeout)),
  getCustomPinTimeout: () =>
    read(keys.CUSTOM_PIN_TIMEOUT, 'Failed to retrieve custom PIN timeout:'),

  clearPinTimeoutPreferences: () =>
    change('Failed to clear PIN timeout preferences:', () =>
      removeSettings([keys.PIN_TIMEOUT_MINUTES, keys.CUSTOM_PIN_TIMEOUT]),
    ),
};
