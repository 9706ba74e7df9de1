import { people } from '~/devnet/seed/inhabitants';
import { crashingStores } from '~/tests/support/crashingStores';
import * as dialogs from '@/platform/dialogs/dialogs';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { showMissingKeysNotice } from './showMissingKeysNotice';

test('accounts without their keys are listed at each start until the user has read it or imported the keys', async () => {
  const shown = jest.spyOn(dialogs, 'showDialog').mockReturnValue();
  const stores = crashingStores();
  const start = async () => {
    shown.mockClear();
    await showMissingKeysNotice();
    return shown.mock.calls.map(([, text]) => text);
  };
  const importAlice = () =>
    MultiAccountWalletService.importStandardAccount({
      mnemonic: people.alice.mnemonic,
      label: 'Savings',
    });
  await importAlice();
  await MultiAccountWalletService.addWatchAccount({ address: people.bob.address, label: 'Bob' });
  expect(await start()).toEqual([]);

  stores.makeUnreadable((key) => key.startsWith('zun_account_secret'));
  await expect(start()).rejects.toThrow();
  expect(shown).not.toHaveBeenCalled();
  stores.makeUnreadable(() => false);

  const moveToNewPhone = () => stores.secure.clear();
  moveToNewPhone();
  expect(await start()).toEqual([
    expect.stringContaining(`\n\nSavings (${formatAddress(people.alice.address)})\n\n`),
  ]);
  expect(await start()).toHaveLength(1);
  await shown.mock.lastCall![2]![0]!.onPress!();
  expect(await start()).toEqual([]);

  await importAlice();
  expect(await start()).toEqual([]);
  moveToNewPhone();
  expect(await start()).toHaveLength(1);
});
