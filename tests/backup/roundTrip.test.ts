import { person } from '~/devnet/people';
import { alice, bob, carol } from '~/devnet/seed/inhabitants';
import { type CrashingStores, crashingStores } from '~/tests/support/crashingStores';
import { MultiAccountWalletService as Accounts } from '../../src/services/accounts/MultiAccountWalletService';
import { newAccountFields } from '../../src/services/accounts/record/newRecords';
import { BackupService } from '../../src/services/backup/BackupService';
import { newFriend } from '../../src/services/friends/friend';
import { readFriends, writeFriends } from '../../src/services/friends/storedFriends';
import { AccountSecureStorage } from '../../src/services/keyStore/AccountSecureStorage';
import { rekeyedAccount, watchKind } from '../../src/services/model/ownAccount';
import type { AccountRecord, OwnKind } from '../../src/services/model/types';
import type { NameInfo } from '../../src/services/network/types';
import { AppStorage } from '../../src/services/preferences/AppStorage';
import { onAccountRemoved } from '../../src/services/reset/cleanups';
import { SecureKeyManager } from '../../src/services/secure/SecureKeyManager';
import { loadExperimentalFlags, useExperimentalStore } from '../../src/stores/experimentalStore';
import * as signerStorage from '../../src/stores/remoteSigner/storage';
import { AssetFilterStorage } from '../../src/stores/wallet/assetList/assetFilterStorage';
import * as themeStorage from '../../src/theme/settings/themeStorage';
import { PASSWORD, unlockAllKeys } from './backupWallet';

const PIN = '135791';
const rekey = { authAddress: alice, canSign: true, rekeyedAt: '2026-01-01T00:00:00.000Z' };
const kinds: OwnKind[] = [
  { type: 'watch', source: 'manual_import', notes: 'Rent' },
  {
    type: 'ledger',
    deviceId: 'usb',
    deviceName: 'Nano',
    derivationIndex: 3,
    derivationPath: "m/44'/283'/3'/0/0",
  },
  {
    type: 'remote_signer',
    signerDeviceId: 'signer',
    signerDeviceName: 'Old',
    pairedAt: rekey.rekeyedAt,
  },
];
const filters = {
  sortBy: 'name',
  sortOrder: 'asc',
  balanceThreshold: 0.5,
  valueThreshold: 2,
  nativeTokensFirst: false,
} as const;

let stores: CrashingStores;
const accountOf = (kind: OwnKind) => ({
  ...newAccountFields(Accounts.generateWallet().account.address, kind.type),
  ...kind,
});
const wipePhone = () =>
  [stores.secure, stores.wallet, stores.app].forEach((store) => store.clear());

/** Accounts of every type, each also as a rekeyed one. */
beforeEach(async () => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  stores = crashingStores();
  await AccountSecureStorage.storePin(PIN);
  await Accounts.importStandardAccount({ mnemonic: person('alice').mnemonic });
  const { id } = await Accounts.importStandardAccount({
    mnemonic: person('bob').mnemonic,
    label: 'Bob',
  });
  await Accounts.updateAccountMetadata(id, (account) => rekeyedAccount(account, rekey));
  const wallet = (await Accounts.getCurrentWallet())!;
  const others = kinds.flatMap((kind) => [accountOf(kind), rekeyedAccount(accountOf(kind), rekey)]);
  await Accounts.storeWallet({ ...wallet, accounts: [...wallet.accounts, ...others] });
  await writeFriends([
    newFriend({
      name: 'carol.zun',
      address: carol,
      socialLinks: { x: 'c' },
    } as unknown as NameInfo),
  ]);
});
afterEach(() => jest.restoreAllMocks());

test('accounts, keys, friends and settings are restored on an empty phone', async () => {
  const signer = { deviceId: 'signer', pairedAt: 5, addresses: [carol] };
  await signerStorage.changePairedSigners((signers) => signers.set('signer', signer));
  await signerStorage.writeAppMode('signer');
  await signerStorage.writeSignerConfig({
    deviceId: 'mine',
    deviceName: 'Cold',
    requirePinPerTxn: false,
  });
  await AssetFilterStorage.saveAssetFilterSettings(filters);
  await AppStorage.saveSelectedNetwork('algorand-mainnet');
  await AccountSecureStorage.setPinTimeout('never');
  await themeStorage.saveThemeMode('dark');
  await themeStorage.saveOverlayIntensity(0);
  useExperimentalStore.getState().setSwapEnabled(true);
  const withoutUse = (accounts: AccountRecord[]) => accounts.map(({ lastUsed, ...rest }) => rest);
  const [accounts, friends] = [withoutUse(await Accounts.getAllAccounts()), await readFriends()];

  const backup = await BackupService.createBackup(PASSWORD, PIN);
  expect(backup.filename).toMatch(/^zun-wallet-\d{4}-\d\d-\d\d\.zunbackup$/);
  useExperimentalStore.getState().setSwapEnabled(false);
  wipePhone();
  expect(await BackupService.validateBackupFile(backup.fileUri, PASSWORD)).toMatchObject({
    appVersion: '1.2.3',
    accountTypes: { standard: 1, watch: 1, rekeyed: 4, ledger: 1, remoteSigner: 1 },
    friendsCount: 1,
  });
  await BackupService.restoreBackup(backup.fileUri, PASSWORD, 'signer');

  expect(withoutUse(await Accounts.getAllAccounts())).toEqual(accounts);
  await AccountSecureStorage.storePin(PIN);
  await unlockAllKeys(PIN);
  expect(await readFriends()).toEqual(friends);
  expect(await signerStorage.readPairedSigners()).toEqual(new Map([['signer', signer]]));
  expect(await signerStorage.readAppMode()).toBe('signer');
  expect(await signerStorage.readSignerConfig()).toMatchObject({
    deviceId: expect.stringMatching(/^zun-signer-\w+-[0-9a-f]{10}$/),
    deviceName: 'Cold',
  });
  expect(await AssetFilterStorage.loadAssetFilterSettings()).toEqual(filters);
  expect(await AppStorage.getSelectedNetwork()).toBe('algorand-mainnet');
  expect(await AccountSecureStorage.getPinTimeout()).toBe('never');
  expect(stores.app.get('@zun_wallet_theme_mode')).toBe('dark');
  expect(await themeStorage.loadOverlayIntensity()).toBe(0);
  await loadExperimentalFlags();
  expect(useExperimentalStore.getState().swapEnabled).toBe(true);

  const stored = [stores.secure, stores.wallet, stores.app].flatMap((store) => [...store.values()]);
  expect(stored.join() + backup.fileContent).not.toContain(person('bob').mnemonic.slice(0, 20));
});

test('a restore over another wallet deletes its data and notifies the listeners of removed accounts', async () => {
  await writeFriends([]);
  const { fileUri } = await BackupService.createBackup(PASSWORD, PIN);
  await Accounts.importStandardAccount({ mnemonic: person('carol').mnemonic });
  const deletedKeys = [
    '@friends/list',
    '@messages/A',
    '@claimable/hidden',
    '@zun_wallet_balance_cache_v2',
    '@zun_paired_signers',
  ];
  for (const key of [...deletedKeys, '@zun_wallet_slippage_tolerance']) stores.app.set(key, '[]');
  const removedAddresses: string[] = [];
  const stop = onAccountRemoved(({ address }) => void removedAddresses.push(address));
  await BackupService.restoreBackup(fileUri, PASSWORD);
  stop();
  expect(removedAddresses).toEqual([carol]);
  expect(deletedKeys.filter((key) => stores.app.has(key))).toEqual([]);
  expect(stores.app.has('@zun_wallet_slippage_tolerance')).toBe(true);
});

test.each([
  ['zun_wallet_metadata', 'COLLECTION_FAILED'],
  ['@friends/list', 'COLLECTION_FAILED'],
  ['@zun_paired_signers', 'COLLECTION_FAILED'],
  ['zun_pin_timeout_setting', 'COLLECTION_FAILED'],
  ['zun_account_kek', 'AUTHENTICATION_REQUIRED'],
])('while %s cannot be read, the backup fails instead of being incomplete', async (key, code) => {
  stores.makeUnreadable((read) => read === key);
  await expect(BackupService.createBackup(PASSWORD, PIN)).rejects.toMatchObject({ code });
});

test('the backup fails if the key of a rekeyed account is lost, but not if it never had one', async () => {
  const { id } = (await Accounts.findAccountByAddress(bob))!;
  await AccountSecureStorage.deleteAccount(id);
  await expect(BackupService.createBackup(PASSWORD, PIN)).rejects.toThrow(
    'Failed to retrieve mnemonic for account Bob',
  );

  // The record of an earlier version for a rekeyed watch account
  await Accounts.updateAccountMetadata(id, (account) => ({
    ...account,
    ownKind: undefined,
    rekeyedFrom: bob,
  }));
  const { fileUri } = await BackupService.createBackup(PASSWORD, PIN);
  await BackupService.restoreBackup(fileUri, PASSWORD);
  expect(await Accounts.getAccount(id)).toMatchObject({ ownKind: watchKind, originalOwner: false });
});

test.each([{ originalOwner: true }, { rekeyedFrom: bob }, {}])(
  'the key of a rekeyed account is restored, even if an earlier version recorded only %j',
  async (hint) => {
    const { id } = (await Accounts.findAccountByAddress(bob))!;
    await Accounts.updateAccountMetadata(id, (account) => ({
      ...rekeyedAccount(account, rekey),
      ownKind: undefined,
      originalOwner: false,
      ...hint,
    }));
    const { fileUri } = await BackupService.createBackup(PASSWORD, PIN);
    wipePhone();
    await BackupService.restoreBackup(fileUri, PASSWORD);
    await AccountSecureStorage.storePin(PIN);
    expect(await SecureKeyManager.getMnemonic(bob, PIN)).toBe(person('bob').mnemonic);
  },
);

test('no decrypted key stays in memory after a backup', async () => {
  await BackupService.createBackup(PASSWORD, PIN);
  const { id } = (await Accounts.findAccountByAddress(alice))!;
  stores.makeUnreadable(() => true);
  await expect(AccountSecureStorage.getPrivateKey(id, PIN)).rejects.toThrow();
});
