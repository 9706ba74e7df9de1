import { biometrics } from './device/biometrics';
import { crypto } from './crypto/crypto';
import { showDialog } from './dialogs/dialogs';
import { keyValueStore } from './storage/keyValueStore';
import { secureStore } from './storage/secureStore';

/**
 * The device's features, as services use them. Each module has a variant for phones (`x.ts`) and one for browsers
 * (`x.web.ts`), and the bundler picks the right one.
 */
export { biometrics } from './device/biometrics';
export { clipboard } from './sharing/clipboard';
export { crypto } from './crypto/crypto';
export { detectPlatform, isMobile, type PlatformKind } from './device/detectPlatform';

export const getCrypto = () => crypto;

/** For the wallet's records and security settings. Everything else is in `generalStorage`. */
export const storage = keyValueStore('wallet');

/**
 * For secrets. Every write calls `setItem` or `deleteItem` of this object, so that a test can replace them (for example
 * with `jest.spyOn`) to make a certain write fail.
 */
export const secureStorage = {
  ...secureStore,

  /**
   * Reads the value only after a successful biometric prompt. We show the prompt ourselves, as the phone's keystore
   * shows none for values that were written without that requirement.
   */
  async getItemWithAuth(key: string, { prompt }: { prompt: string }): Promise<string | null> {
    const result = await biometrics.authenticate({
      promptMessage: prompt,
      cancelLabel: 'Cancel',
      fallbackLabel: '', // no fallback button: the caller asks for the PIN instead
    });
    if (!result.success) throw new Error(`Biometric authentication failed: ${result.error}`);
    return secureStorage.getItem(key);
  },
};

const DEVICE_ID_KEY = 'zun_device_id';
let deviceIdPromise: Promise<string> | undefined;

export const deviceId = {
  /** A random id, created once per installation and reset. Rejects when it can't be read, instead of creating another one. */
  getDeviceId(): Promise<string> {
    deviceIdPromise ??= loadDeviceId();
    deviceIdPromise.catch(() => (deviceIdPromise = undefined));
    return deviceIdPromise;
  },

  async deleteDeviceId(): Promise<void> {
    await secureStorage.deleteItem(DEVICE_ID_KEY);
    deviceIdPromise = undefined;
  },
};

async function loadDeviceId(): Promise<string> {
  const stored = await secureStorage.getItem(DEVICE_ID_KEY);
  if (stored) return stored;
  const created = crypto.randomUUID();
  await secureStorage.setItem(DEVICE_ID_KEY, created);
  return created;
}

export const alert = {
  async show(title: string, message: string): Promise<void> {
    showDialog(title, message);
  },
};
