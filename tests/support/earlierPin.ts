import { secureStorage } from '@/platform/adapters';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';

const PIN_KEY = 'zun_wallet_pin';

/** Stores the PIN as if an earlier run of the app had set it: this run doesn't recognise it as its own. */
export async function storeEarlierPin(pin: string): Promise<void> {
  await AccountSecureStorage.storePin(pin);
  const record = await secureStorage.getItem(PIN_KEY);
  await AccountSecureStorage.storePin(pin);
  await secureStorage.setItem(PIN_KEY, record!);
}
