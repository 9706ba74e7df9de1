import { crashingStores } from '~/tests/support/crashingStores';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { AuthSession } from '@/stores/auth/AuthSession';
import { authStore } from '@/stores/auth/lockState';
import { findStartRouteEarly, readStartRoute } from './startRoute';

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

test('the home screen is not loaded before the frame that shows the lock screen', async () => {
  jest.spyOn(console, 'log').mockReturnValue();
  crashingStores();
  await Accounts.createStandardAccount({});
  await AccountSecureStorage.storePin('135791');

  const events: unknown[] = [];
  globalThis.requestAnimationFrame = (draw) => {
    const { isLocked, startCheck } = authStore.getState();
    events.push({ isLocked, startCheck });
    return setTimeout(draw) as never;
  };
  const loading = findStartRouteEarly().then((route) => events.push(route));
  const stop = new AuthSession().start();
  await loading;
  stop();
  expect(events).toEqual([{ isLocked: true, startCheck: 'done' }, 'Main']);
});
