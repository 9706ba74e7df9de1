/*
 * Checks what a restore keeps, replaces and announces when the backup differs from the phone. Each
 * test starts with two accounts, alice and bob, in simulated stores, with bob active. Most then
 * compare two views of one payload: what the check of the backup file announces to the user, and
 * what the stores contain after the restore. They should agree, since the user decides by the
 * announcement.
 */
import { person } from '~/devnet/people';
import { alice, bob, carol } from '~/devnet/seed/inhabitants';
import { type CrashingStores, crashingStores } from '~/tests/support/crashingStores';
import { MultiAccountWalletService as Accounts } from '../../src/services/accounts/MultiAccountWalletService';
import { BackupService } from '../../src/services/backup/BackupService';
import {
  performFullRestore,
  withCheckedBackup,
} from '../../src/services/backup/restore/fullRestore';
import { readFriends } from '../../src/services/friends/storedFriends';
import { AccountSecureStorage } from '../../src/services/keyStore/AccountSecureStorage';
import { getStorageKeys } from '../../src/services/messaging/storage/messageStorage';
import { settings } from '../../src/services/preferences/settings';
import type { AccountRecord } from '../../src/services/model/types';
import type { AppMode } from '../../src/services/signer/types';
import { PASSWORD, accountEntry, writeBackup, unlockAllKeys } from './backupWallet';

const PIN = '135791';
let stores: CrashingStores;

/**
 * Hands the payload over directly, without a file or password, while the check below goes through
 * an encrypted file. Both add the version.
 */
const restore = (payload: object, mode?: AppMode) =>
  withCheckedBackup({ version: 1, ...payload }, (backup) => performFullRestore(backup, mode));
const check = async (payload: object) =>
  BackupService.validateBackupFile(await writeBackup({ version: 1, ...payload }), PASSWORD);

beforeEach(async () => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  stores = crashingStores();
  await AccountSecureStorage.storePin(PIN);
  for (const [name, label] of [
    ['alice', 'Rent'],
    ['bob', 'Main Account'],
  ] as const) {
    await Accounts.importStandardAccount({ mnemonic: person(name).mnemonic, label });
  }
  // The second account is made active, so a selection that merely fell back to the first one would
  // be noticed.
  const { id } = (await Accounts.findAccountByAddress(bob))!;
  await Accounts.setActiveAccount(id);
});
afterEach(() => jest.restoreAllMocks());

test("another person's backup keeps the names and the selection of accounts that exist already", async () => {
  const backup = {
    accounts: [
      accountEntry('carol', { label: 'Main Account' }),
      accountEntry('alice', { type: 'watch', isHidden: true }),
      accountEntry('bob', { type: 'watch', label: 'Old, empty', color: '#000000' }),
    ],
  };
  // Only carol is new: the other two entries have addresses that are on the phone already, even
  // though the backup calls them watch accounts.
  expect((await check(backup)).newAccounts).toMatchObject([{ address: carol }]);
  await restore(backup);
  // The accounts take the order of the backup, so the new one comes first.
  expect(await unlockAllKeys(PIN)).toEqual([carol, alice, bob]);
  expect(await Accounts.findAccountByAddress(bob)).toMatchObject({ label: 'Main Account' });
  expect(await Accounts.findAccountByAddress(alice)).toMatchObject({ isHidden: false });
  const { accounts, activeAccountId } = (await Accounts.getCurrentWallet())!;
  expect(accounts.find(({ id }) => id === activeAccountId)?.address).toBe(bob);
});

test('a new account cannot take the name of one that stays, but that of a removed one', async () => {
  // Bob stays and keeps "Main Account". Carol's label has a Cyrillic "а" and looks the same, so
  // the start of her address is added. Alice is not in the backup and is removed, which frees
  // "Rent" for dave.
  const entries = [
    accountEntry('bob', { type: 'watch' }),
    accountEntry('carol', { label: 'M\u0430in Account' }),
    accountEntry('dave', { label: 'Rent' }),
  ];
  const namesOf = (accounts: AccountRecord[]) => accounts.map(({ label }) => label);
  const expected = [`M\u0430in Account (${carol.slice(0, 4)})`, 'Rent'];
  expect(namesOf((await check({ accounts: entries })).newAccounts)).toEqual(expected);
  await restore({ accounts: entries });
  expect(namesOf((await Accounts.getAllAccounts()).slice(1))).toEqual(expected);
});

test.each([
  ['Rent', 'Rent 💰'],
  ['Ann', 'Юля'],
  ['Fund...', 'Fund...'],
  [
    'The rent that I pay for my first flat in the city',
    'The rent that I pay for my first flat in the city!',
  ],
])(
  'beside "%s", the deleted account "%s" comes back with its name, and so it does again',
  async (kept, deleted) => {
    const [first, second] = await Accounts.getAllAccounts();
    await Accounts.updateAccountLabel(first!.id, kept);
    await Accounts.updateAccountLabel(second!.id, deleted);
    const names = [];
    // The second backup already contains the label with its addition. The second round must give
    // the same names, not add the address once more.
    for (let i = 0; i < 2; i++) {
      const { fileUri } = await BackupService.createBackup(PASSWORD, PIN);
      await Accounts.deleteAccount((await Accounts.findAccountByAddress(bob))!.id);
      await BackupService.restoreBackup(fileUri, PASSWORD);
      names.push((await Accounts.getAllAccounts()).map(({ label }) => label));
    }
    const addition = ` (${bob.slice(0, 4)})`;
    // Only the first 40 characters are compared, without the three dots, so a label that was
    // shortened to make room for the addition still passes.
    const start = deleted.slice(0, 40).replace('...', '');
    expect(names).toEqual(Array(2).fill([kept, expect.stringContaining(start)]));
    expect(names[0]![1]!.endsWith(addition)).toBe(true);
    expect(names[1]).toEqual(names[0]);
  },
);

test('a key that was moved to a signer phone since the backup is named before it comes back', async () => {
  const { fileUri } = await BackupService.createBackup(PASSWORD, PIN);
  const namedKeys = async () =>
    (await BackupService.validateBackupFile(fileUri, PASSWORD)).newKeys.map(({ label }) => label);
  // Both keys are still on the phone, so the backup would bring back none.
  expect(await namedKeys()).toEqual([]);
  const { id } = (await Accounts.findAccountByAddress(alice))!;
  await Accounts.convertStandardToRemoteSigner(id, 'signer');
  // The account is still listed after the conversion, but its key is gone, so restoring the older
  // file would put that key back on this phone.
  expect(await namedKeys()).toEqual(['Rent']);
});

describe('the mode of the phone', () => {
  const signer = {
    accounts: [accountEntry('carol')],
    settings: { remoteSigner: { appMode: 'signer', signerConfig: { deviceName: 'Cold' } } },
  };
  const wallet = {
    accounts: [accountEntry('carol')],
    settings: { remoteSigner: { appMode: 'wallet', signerConfig: null } },
  };
  const own = { deviceId: 'mine', deviceName: 'Mine', requirePinPerTxn: false };

  test('changes only when the user has chosen that', async () => {
    expect((await check(wallet)).otherMode).toBeUndefined();
    expect((await check(signer)).otherMode).toBe('signer');
    // Without a second argument the accounts are restored, but the mode stays, whatever the backup
    // says.
    await restore(signer);
    expect(await settings.appMode.load()).toBe('wallet');
    await restore(signer, 'signer');
    expect(await settings.appMode.load()).toBe('signer');

    // The backup from a wallet has null in place of this configuration, so the restore below would
    // erase it if it simply copied the settings.
    await settings.signerConfig.save(own);
    expect((await check(wallet)).otherMode).toBe('wallet');
    await restore(wallet);
    expect(await settings.appMode.load()).toBe('signer');
    expect(await settings.signerConfig.load()).toEqual(own); // paired wallets identify the signer by this
  });

  // The same signer backup serves both cases. In the second, the chosen mode is "wallet", which
  // shows that the choice counts and not the mode in the file.
  test.each<[AppMode, AppMode]>([
    ['wallet', 'signer'],
    ['signer', 'wallet'],
  ])(
    'an interrupted restore leaves the old accounts in a %s, or the new ones in a %s',
    async (before, after) => {
      await settings.appMode.save(before);
      await stores.interruptEachWrite(
        () => restore(signer, after),
        async () => {
          // Carol is only in the backup, so her presence tells which side of the restore the
          // stores are on. Accounts and mode must change together: a mixture would run the new
          // keys in the old mode, or the reverse.
          const isRestored = (await unlockAllKeys(PIN)).includes(carol);
          expect(await settings.appMode.load()).toBe(isRestored ? after : before);
          expect(await Accounts.getCurrentWallet()).not.toHaveProperty('restoredMode');
          // Saving the old mode and reading it back shows that nothing left over from the restore
          // overrides a later choice.
          await settings.appMode.save(before);
          expect(await settings.appMode.load()).toBe(before);
        },
        { restart: AccountSecureStorage.clearPrivateKeyCache },
      );
    },
  );
});

test('restored accounts keep their messages and message keys, and lost ones are listed first', async () => {
  // Gives four values for an address: the text key from the secure store, then three entries from
  // the app's store. Deleted ones appear as undefined.
  const mailOf = (address: string) => {
    const { textKey, ...keys } = getStorageKeys(address);
    return [stores.secure.get(textKey), ...Object.values(keys).map((key) => stores.app.get(key))];
  };
  for (const address of [alice, bob]) {
    const { textKey, ...keys } = getStorageKeys(address);
    stores.secure.set(textKey, 'key');
    for (const key of Object.values(keys)) stores.app.set(key, '{"FRIEND":{}}');
  }
  const friends = ['bob.zun', 'carol.zun', 'dave.zun'].map((ilumoName) => ({
    ilumoName,
    address: carol,
  }));
  stores.app.set('@friends/list', JSON.stringify(friends));

  // The friend dave.zun has carol's address on the phone but bob's in the backup, so he counts as
  // moved. The friend bob.zun is missing from the backup, so he counts as lost.
  const moved = { ilumoName: 'dave.zun', address: bob };
  const backup = { accounts: [accountEntry('alice')], friends: [friends[1], moved] };
  const { lostMessages, lostFriends, movedFriends } = await check(backup);
  // Bob's account is not in the backup, so his messages would go with it. Alice's stay and are not
  // listed.
  expect(lostMessages).toEqual([`Main Account (${bob.slice(0, 6)}...${bob.slice(-4)})`]);
  expect(lostFriends).toEqual(['bob.zun']);
  expect(movedFriends).toMatchObject([moved]);
  await restore(backup);
  expect(mailOf(alice)).toEqual(['key', ...Array(3).fill('{"FRIEND":{}}')]);
  expect(mailOf(bob)).toEqual(Array(4).fill(undefined));
  // A backup without accounts or friends still replaces what is there, so alice's messages and the
  // whole list of friends go too.
  await restore({ accounts: [] });
  expect(mailOf(alice)).toEqual(Array(4).fill(undefined));
  expect(await readFriends()).toEqual([]);
});
