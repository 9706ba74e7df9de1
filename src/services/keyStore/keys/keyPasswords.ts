import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { crypto, deviceId, secureStorage } from '@/platform/adapters';

const INSTALLATION_KEY = 'zun_account_kek';

// Passwords of earlier versions: keys stored under them open only while these texts stay as they are
const DEVICE_PREFIX = 'zun_device_';
const PIN_PREFIX = 'zun_pin_device_';
const PIN_SEPARATOR = '_';

/** The password of every key written now; undefined as long as no key was ever stored. */
export async function readInstallationPassword(): Promise<Uint8Array | undefined> {
  const text = await secureStorage.getItem(INSTALLATION_KEY);
  return text ? utf8ToBytes(text) : undefined;
}

/** Only in turn: two that each made a key would leave what the first one encrypted unreadable. */
export async function getOrCreateInstallationPassword(): Promise<Uint8Array> {
  const existing = await readInstallationPassword();
  if (existing) return existing;
  const text = bytesToHex(await crypto.getRandomBytes(32));
  await secureStorage.setItem(INSTALLATION_KEY, text);
  return utf8ToBytes(text);
}

/** Afterwards no key that is left opens, also none of an earlier version. */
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
