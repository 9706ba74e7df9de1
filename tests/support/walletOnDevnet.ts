import { person } from '../../devnet/people';
import type { AccountRecord } from '@/services/model/types';
import { networkOnDevnet } from './networkOnDevnet';

export const PIN = '314159';

/** Starts a devnet for a test file, and creates a wallet with the keys of these people. */
export function walletOnDevnet(...names: string[]) {
  const devnet = networkOnDevnet();
  const accounts = new Map<string, AccountRecord>();

  beforeAll(async () => {
    const { AccountSecureStorage } = await import('@/services/keyStore/AccountSecureStorage');
    const { MultiAccountWalletService } =
      await import('@/services/accounts/MultiAccountWalletService');
    await AccountSecureStorage.storePin(PIN);
    for (const name of names) {
      const { mnemonic } = person(name);
      accounts.set(name, await MultiAccountWalletService.importStandardAccount({ mnemonic }));
    }
  });

  return { ...devnet, account: (name: string) => accounts.get(name)! };
}
