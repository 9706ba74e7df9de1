import { secureStorage } from '@/platform/adapters';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';

const PIN_KEY = 'zun_wallet_pin';

/** Stores the PIN as an earlier run of the app would have left it: this run remembers another. */
export async function storeEarlierPin(pin: string): Promise<void> {
  await AccountSecureStorage.storePin(pin);
  const record = await secureStorage.getItem(PIN_KEY);
  await AccountSecureStorage.storePin(pin);
  await secureStorage.setItem(PIN_KEY, record!);
}
