import { crashingStores } from '~/tests/support/crashingStores';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { readStartRoute } from './startRoute';

test('only a wallet with keys opens with the security setup while it has no PIN', async () => {
  const stores = crashingStores();
  expect(await readStartRoute()).toBe('Onboarding');
  await Accounts.addWatchAccount({ address: Accounts.generateWallet().account.address });
  expect(await readStartRoute()).toBe('Main');

  const { id } = await Accounts.createStandardAccount({});
  expect(await readStartRoute()).toBe('SecuritySetup');
  const record = stores.wallet.get('zun_wallet_metadata')!;
  stores.wallet.set('zun_wallet_metadata', record.replaceAll('"standard"', '"watch"'));
  expect((await Accounts.getAccount(id)).type).toBe('watch');
  expect(await readStartRoute()).toBe('SecuritySetup');

  await AccountSecureStorage.storePin('135791');
  expect(await readStartRoute()).toBe('Main');
});
