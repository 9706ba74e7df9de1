import { crashingStores } from '~/tests/support/crashingStores';
import * as pictureCache from '@/platform/pictures/pictureCache';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { AvatarCacheService } from '@/services/avatars/AvatarCacheService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { beforeWalletReset } from './cleanups';
import { resetWallet } from './resetWallet';

afterEach(() => jest.restoreAllMocks());

test('an interrupted reset keeps the PIN as long as there is a wallet, and can be repeated', async () => {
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
    const keys = [stores.secure, stores.wallet, stores.app].map((store) => [...store.keys()]);
    expect(keys).toEqual([[], [], ['experimental-features']]);
  });
});

test('cached pictures are deleted, and a failure to do so does not stop the reset', async () => {
  jest.spyOn(console, 'warn').mockReturnValue();
  crashingStores();
  const avatars = jest.spyOn(AvatarCacheService.prototype, 'clearCache');
  const pictures = jest.spyOn(pictureCache, 'clearPictureCache').mockRejectedValue(new Error());
  await resetWallet();
  expect(avatars).toHaveBeenCalled();
  expect(pictures).toHaveBeenCalled();
});

test('registered tasks run before data is deleted, and their errors do not stop the reset', async () => {
  const stores = crashingStores();
  stores.app.set('@friends/list', '[]');
  const hadData: boolean[] = [];
  const unsubscribe = [
    beforeWalletReset(async () => void hadData.push(stores.app.has('@friends/list'))),
    beforeWalletReset(() => Promise.reject(new Error('offline'))),
  ];
  await resetWallet();
  expect(hadData).toEqual([true]);
  expect(stores.app.size).toBe(0);
  unsubscribe.forEach((stop) => stop());
});

test('preferences and data of the installation are kept, friends, paired phones and the NFT theme are not', async () => {
  const stores = crashingStores();
  const keptKeys = [
    '@zun_wallet_theme_mode',
    '@zun_wallet_slippage_tolerance',
    '@update/dismissedUpdateId',
  ];
  const deletedKeys = [
    '@friends/list',
    '@zun_paired_signers',
    '@zun_wallet_nft_theme',
    '@zun_wallet_nft_theme_enabled',
    'of an earlier version',
  ];
  for (const key of [...keptKeys, ...deletedKeys]) stores.app.set(key, '1');
  await resetWallet();
  expect([...stores.app.keys()]).toEqual(keptKeys);
});
