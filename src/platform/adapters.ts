import { biometrics } from './device/biometrics';
import { crypto } from './crypto/crypto';
import { showDialog } from './dialogs/dialogs';
import { keyValueStore } from './storage/keyValueStore';
import { secureStore } from './storage/secureStore';

/**
 * What services need of the device. Phones and browsers differ only in the modules imported here,
 * and the bundler picks the variant: a browser can never be handed a phone's implementation, nor
 * a phone a browser's.
 */
export { biometrics } from './device/biometrics';
export { clipboard } from './sharing/clipboard';
export { crypto } from './crypto/crypto';
export { detectPlatform, isMobile, type PlatformKind } from './device/detectPlatform';

export const getCrypto = () => crypto;

/** The store of wallet records and settings, apart from the general `appStorage`. */
export const storage = keyValueStore('wallet');

/**
 * Secrets. Every write is one call of `setItem` or `deleteItem` of this object: a test that stops or
 * fails the app after a certain write replaces them, for example with `jest.spyOn`.
 */
export const secureStorage = {
  ...secureStore,

  /**
   * Asks for a finger or face and reads only once it was recognised. The prompt is our own step:
   * the phone's store hands out a value without asking when it was written without that demand.
   */
  async getItemWithAuth(key: string, { prompt }: { prompt: string }): Promise<string | null> {
    const result = await biometrics.authenticate({
      promptMessage: prompt,
      cancelLabel: 'Cancel',
      fallbackLabel: '', // no other way in from here: whoever has a PIN is asked for it by the caller
    });
    if (!result.success) throw new Error(`Biometric authentication failed: ${result.error}`);
    return secureStorage.getItem(key);
  },
};

const DEVICE_ID_KEY = 'zun_device_id';
let knownDeviceId: Promise<string> | undefined;

export const deviceId = {
  /** A random id made once per installation. A failed read is a failure, never a new id. */
  getDeviceId(): Promise<string> {
    knownDeviceId ??= loadDeviceId();
    knownDeviceId.catch(() => (knownDeviceId = undefined));
    return knownDeviceId;
  },
};

async function loadDeviceId(): Promise<string> {
  const stored = await secureStorage.getItem(DEVICE_ID_KEY);
  if (stored) return stored;
  const made = crypto.randomUUID();
  await secureStorage.setItem(DEVICE_ID_KEY, made);
  return made;
}

export const alert = {
  async show(title: string, message: string): Promise<void> {
    showDialog(title, message);
  },
};
