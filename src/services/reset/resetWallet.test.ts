import { crashingStores } from '~/tests/support/crashingStores';
import * as pictureCache from '@/platform/pictures/pictureCache';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { AvatarCacheService } from '@/services/avatars/AvatarCacheService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { beforeWalletReset } from './cleanups';
import { resetWallet } from './resetWallet';

afterEach(() => jest.restoreAllMocks());

test('a reset that ended early leaves what is left behind the PIN, and can be repeated', async () => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  const stores = crashingStores();
  await AccountSecureStorage.storePin('135791');
  await MultiAccountWalletService.createStandardAccount({});
  await MultiAccountWalletService.createStandardAccount({});
  stores.app.set('@messages/A', '[]');
  stores.secure.set('zun_transaction_cache', '[]'); // of an earlier version
  stores.app.set('experimental-features', '{}');

  await stores.interruptEachWrite(resetWallet, async () => {
    if (await MultiAccountWalletService.getCurrentWallet()) {
      expect(await AccountSecureStorage.hasPin()).toBe(true);
    }
    await resetWallet();
    const left = [stores.secure, stores.wallet, stores.app].map((store) => [...store.keys()]);
    expect(left).toEqual([[], [], ['experimental-features']]);
  });
});

test('no picture stays on the phone, and one that does stops nothing', async () => {
  jest.spyOn(console, 'warn').mockReturnValue();
  crashingStores();
  const avatars = jest.spyOn(AvatarCacheService.prototype, 'clearCache');
  const pictures = jest.spyOn(pictureCache, 'clearPictureCache').mockRejectedValue(new Error());
  await resetWallet();
  expect(avatars).toHaveBeenCalled();
  expect(pictures).toHaveBeenCalled();
});

test('others are told first, and whether they answer or not the reset goes on', async () => {
  const stores = crashingStores();
  stores.app.set('@friends/list', '[]');
  const seen: boolean[] = [];
  const stopTelling = [
    beforeWalletReset(async () => void seen.push(stores.app.has('@friends/list'))),
    beforeWalletReset(() => Promise.reject(new Error('offline'))),
  ];
  await resetWallet();
  expect(seen).toEqual([true]);
  expect(stores.app.size).toBe(0);
  stopTelling.forEach((stop) => stop());
});

test('choices and what belongs to the installation stay, friends and paired phones do not', async () => {
  const stores = crashingStores();
  const staying = [
    '@zun_wallet_theme_mode',
    '@zun_wallet_slippage_tolerance',
    '@update/dismissedUpdateId',
  ];
  for (const key of [...staying, '@friends/list', '@zun_paired_signers', 'of an earlier version'])
    stores.app.set(key, '1');
  await resetWallet();
  expect([...stores.app.keys()]).toEqual(staying);
});
