import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { crypto, deviceId, secureStorage } from '@/platform/adapters';

const INSTALLATION_KEY = 'zun_account_kek';

// Parts of the passwords of earlier versions. Keys encrypted with them can't be decrypted if these change.
const DEVICE_PREFIX = 'zun_device_';
const PIN_PREFIX = 'zun_pin_device_';
const PIN_SEPARATOR = '_';

/** The password with which all keys are encrypted now; undefined until the first key is stored. */
export async function readInstallationPassword(): Promise<Uint8Array | undefined> {
  const text = await secureStorage.getItem(INSTALLATION_KEY);
  return text ? utf8ToBytes(text) : undefined;
}

/** Must run inside the store queue: two calls at once would create two passwords, and the first would be lost. */
export async function getOrCreateInstallationPassword(): Promise<Uint8Array> {
  const existing = await readInstallationPassword();
  if (existing) return existing;
  const text = bytesToHex(await crypto.getRandomBytes(32));
  await secureStorage.setItem(INSTALLATION_KEY, text);
  return utf8ToBytes(text);
}

/** Makes all keys that are still stored unreadable, including those of earlier versions. */
export async function deletePasswords(): Promise<void> {
  await secureStorage.deleteItem(INSTALLATION_KEY);
  await deviceId.deleteDeviceId();
}

export async function deviceBoundPassword(): Promise<Uint8Array> {
  return utf8ToBytes(await crypto.sha256(DEVICE_PREFIX + (await deviceId.getDeviceId())));
}

export async function pinBoundPassword(pin: string): Promise<Uint8Array> {
  const device = await deviceId.getDeviceId();
  return utf8ToBytes(await crypto.sha256(PIN_PREFIX + pin + PIN_SEPARATOR + device));
}
