import { crashingStores } from '~/tests/support/crashingStores';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { readStartRoute } from './startRoute';

test('the app opens with the security setup if there is an account but no PIN', async () => {
  crashingStores();
  expect(await readStartRoute()).toBe('Onboarding');
  await Accounts.addWatchAccount({ address: Accounts.generateWallet().account.address });
  expect(await readStartRoute()).toBe('SecuritySetup');
  await AccountSecureStorage.storePin('135791');
  expect(await readStartRoute()).toBe('Main');
});
