import { secureStorage, storage } from '@/platform/adapters';
import type { PinTimeout } from './records';
import { readPlainText } from './storedTexts';

const BIOMETRIC_ENABLED_KEY = 'zun_biometric_enabled';
const PIN_TIMEOUT_KEY = 'zun_pin_timeout_setting';
export const DEFAULT_PIN_TIMEOUT = 5;
export const MAX_PIN_TIMEOUT = 1440; // one day; timers of more than 24 days would fire immediately

export async function readBiometricFlag(): Promise<boolean> {
  return (await readPlainText(BIOMETRIC_ENABLED_KEY)) === 'true';
}

export const writeBiometricFlag = (enabled: boolean): Promise<void> =>
  writeSetting(BIOMETRIC_ENABLED_KEY, String(enabled));

export async function readPinTimeout(): Promise<PinTimeout> {
  const text = await readPlainText(PIN_TIMEOUT_KEY);
  if (text === 'never') return text;
  const minutes = Number(text);
  return minutes > 0 ? Math.min(minutes, MAX_PIN_TIMEOUT) : DEFAULT_PIN_TIMEOUT;
}

export const writePinTimeout = (timeout: PinTimeout): Promise<void> =>
  writeSetting(PIN_TIMEOUT_KEY, String(timeout));

export async function deleteAuthSettings(): Promise<void> {
  await secureStorage.deleteItem(BIOMETRIC_ENABLED_KEY);
  await secureStorage.deleteItem(PIN_TIMEOUT_KEY);
  await storage.multiRemove([BIOMETRIC_ENABLED_KEY, PIN_TIMEOUT_KEY]);
}

async function writeSetting(key: string, value: string): Promise<void> {
  await storage.setItem(key, value);
  await secureStorage.deleteItem(key).catch(() => undefined); // a copy of an earlier version, which isn't read any more
}
