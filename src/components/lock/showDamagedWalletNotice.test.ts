import { crashingStores } from '~/tests/support/crashingStores';
import * as dialogs from '@/platform/dialogs/dialogs';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { showDamagedWalletNotice } from './showDamagedWalletNotice';

test('the notice about a damaged wallet record is shown at each start until the user has read it', async () => {
  jest.spyOn(console, 'error').mockReturnValue();
  const shown = jest.spyOn(dialogs, 'showDialog').mockReturnValue();
  const stores = crashingStores();
  const start = async () => {
    await MultiAccountWalletService.getCurrentWallet();
    await showDamagedWalletNotice();
    return shown.mock.calls.length;
  };
  await MultiAccountWalletService.createStandardAccount({});
  expect(await start()).toBe(0);
  stores.wallet.set('zun_wallet_metadata', '{"accounts":');
  expect([await start(), await start()]).toEqual([1, 2]);
  await shown.mock.lastCall![2]![0]!.onPress!();
  expect(await start()).toBe(2);
});
