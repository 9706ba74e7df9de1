import { person } from '~/devnet/people';
import { alice, bob, carol } from '~/devnet/seed/inhabitants';
import { type CrashingStores, crashingStores } from '~/tests/support/crashingStores';
import { MultiAccountWalletService as Accounts } from '../../src/services/accounts/MultiAccountWalletService';
import { newAccountFields } from '../../src/services/accounts/record/newRecords';
import { BackupService } from '../../src/services/backup/BackupService';
import type { Friend } from '../../src/services/friends/friend';
import { writeFriends } from '../../src/services/friends/storedFriends';
import { AccountSecureStorage } from '../../src/services/keyStore/AccountSecureStorage';
import { hasOwnKey, rekeyedAccount, watchKind } from '../../src/services/model/ownAccount';
import type {
  AccountRecord,
  AccountType,
  CommonAccountFields,
  OwnKind,
} from '../../src/services/model/types';
import { nameWithAddress } from '../../src/services/network/names/accountName';
import { lockSettings, settings } from '../../src/services/preferences/settings';
import { onAccountRemoved } from '../../src/services/reset/cleanups';
import { SecureKeyManager } from '../../src/services/secure/SecureKeyManager';
import type { PairedSigner } from '../../src/services/signer/types';
import type { NftThemeRecord } from '../../src/theme/settings/storedTheme';
import { PASSWORD, unlockAllKeys } from './backupWallet';

const PIN = '135791';
const time = '2026-01-01T00:00:00.000Z';
const rekey = { authAddress: alice, canSign: true, rekeyedAt: time };

// All fields are required here, so that a new one can't be forgotten in backups
const commonFields: Required<
  Omit<CommonAccountFields, 'id' | 'address' | 'publicKey' | 'lastUsed' | 'avatarUpdatedAt'>
> = {
  label: 'Rent',
  color: '#123456',
  isHidden: true,
  createdAt: time,
  importedAt: time,
  avatarUrl: 'https://example.com/rent.png',
};
type Kind<Type extends AccountType> = Required<Extract<OwnKind, { type: Type }>>;
const standard: Kind<'standard'> = {
  type: 'standard',
  mnemonic: '',
  hasBackup: true,
  derivationPath: "m/44'/283'/0'/0/0",
};
const watched: Kind<'watch'> = { type: 'watch', source: 'scan', notes: 'For the flat' };
const onLedger: Omit<Kind<'ledger'>, 'lastDeviceConnection'> = {
  type: 'ledger',
  deviceId: 'usb',
  deviceName: 'Nano',
  derivationIndex: 3,
  derivationPath: "m/44'/283'/3'/0/0",
};
const onSigner: Kind<'remote_signer'> = {
  type: 'remote_signer',
  signerDeviceId: 'signer',
  signerDeviceName: 'Old',
  pairedAt: time,
  lastSigningActivity: time,
};
const friend: Required<Friend> = {
  id: 'friend_1_a',
  ilumoName: 'carol.zun',
  address: carol,
  nameMovedTo: bob,
  avatar: 'https://example.com/carol.png',
  bio: 'Sailor',
  socialLinks: { url: 'https://example.com' },
  addedAt: 1,
  isFavorite: true,
  profileLastUpdated: 2,
  notes: 'Owes me lunch',
};
const signer: Required<PairedSigner> = {
  deviceId: 'signer',
  deviceName: 'Old',
  pairedAt: 5,
  addresses: [carol],
  lastActivity: 6,
};
const nftTheme = {
  nftData: { contractId: 1, tokenId: '2', imageUrl: 'https://example.com/2.png', nftName: 'Two' },
  extractedColors: {},
  theme: {},
} as NftThemeRecord;

let stores: CrashingStores;
const accountOf = (kind: OwnKind) => ({
  ...newAccountFields(Accounts.generateWallet().account.address, ''),
  ...commonFields,
  ...kind,
});
const loadBackedUpSettings = async () => {
  const backedUp = Object.entries(settings).filter(([, { backupPath }]) => backupPath);
  return Object.fromEntries(
    await Promise.all(backedUp.map(async ([name, setting]) => [name, await setting.load()])),
  );
};
const wipePhone = () =>
  [stores.secure, stores.wallet, stores.app].forEach((store) => store.clear());

/** Accounts of every type, each also as a rekeyed one. */
beforeEach(async () => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  stores = crashingStores();
  await AccountSecureStorage.storePin(PIN);
  for (const name of ['alice', 'bob']) {
    const { id } = await Accounts.importStandardAccount({ mnemonic: person(name).mnemonic });
    await Accounts.updateAccountMetadata(id, (account) => ({
      ...account,
      ...commonFields,
      ...standard,
    }));
  }
  const { id } = (await Accounts.findAccountByAddress(bob))!;
  await Accounts.updateAccountMetadata(id, (account) => rekeyedAccount(account, rekey));
  const wallet = (await Accounts.getCurrentWallet())!;
  const others = [watched, onLedger, onSigner].flatMap((kind) => [
    accountOf(kind),
    rekeyedAccount(accountOf(kind), { ...rekey, rekeyedFrom: carol }),
  ]);
  await Accounts.storeWallet({ ...wallet, accounts: [...wallet.accounts, ...others] });
  await writeFriends([friend, { ...friend, ilumoName: 'dan.zun', nameMovedTo: null }]);
});
afterEach(() => jest.restoreAllMocks());

test('accounts, keys, friends and settings are restored on an empty phone', async () => {
  await settings.themeMode.save('dark');
  await settings.nftTheme.save(nftTheme);
  await settings.nftThemeEnabled.save(true);
  await settings.selectedPaletteIndex.save(1);
  await settings.backgroundImageEnabled.save(false);
  await settings.overlayIntensity.save(0);
  await settings.network.save('algorand-mainnet');
  await settings.sortBy.save('name');
  await settings.sortOrder.save('asc');
  await settings.balanceThreshold.save(0.5);
  await settings.valueThreshold.save(2);
  await settings.nativeTokensFirst.save(false);
  await settings.appMode.save('signer');
  await settings.signerConfig.save({
    deviceId: 'mine',
    deviceName: 'Cold',
    requirePinPerTxn: true,
  });
  await settings.pairedSigners.save([signer]);
  await settings.experimental.save({ swapEnabled: true, messagingEnabled: true });
  await lockSettings.pinTimeout.save('never');
  await lockSettings.biometricEnabled.save(true);
  const before = await loadBackedUpSettings();
  expect(Object.keys(before).filter((name) => before[name] === undefined)).toEqual([]);
  const withoutUse = (accounts: AccountRecord[]) => accounts.map(({ lastUsed, ...rest }) => rest);
  const accounts = withoutUse(await Accounts.getAllAccounts());

  const backup = await BackupService.createBackup(PASSWORD, PIN);
  expect(backup.filename).toMatch(/^zun-wallet-\d{4}-\d\d-\d\d\.zunbackup$/);
  wipePhone();
  expect(await BackupService.validateBackupFile(backup.fileUri, PASSWORD)).toMatchObject({
    appVersion: '1.2.3',
    accountTypes: { standard: 1, watch: 1, rekeyed: 4, ledger: 1, remoteSigner: 1 },
    friendsCount: 2,
  });
  await BackupService.restoreBackup(backup.fileUri, PASSWORD, 'signer');

  expect(withoutUse(await Accounts.getAllAccounts())).toEqual(accounts);
  await AccountSecureStorage.storePin(PIN);
  await unlockAllKeys(PIN);
  const signerConfig = {
    ...before.signerConfig,
    deviceId: expect.stringMatching(/^zun-signer-\w+-[0-9a-f]{10}$/),
  };
  expect(await loadBackedUpSettings()).toEqual({ ...before, signerConfig });
  expect(await lockSettings.pinTimeout.load()).toBe('never');
  expect(await lockSettings.biometricEnabled.load()).toBe(true);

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
  ['zun_account_secret', 'AUTHENTICATION_REQUIRED'],
])('while %s cannot be read, the backup fails instead of being incomplete', async (key, code) => {
  stores.makeUnreadable((read) => read.startsWith(key));
  await expect(BackupService.createBackup(PASSWORD, PIN)).rejects.toMatchObject({
    code,
    message: expect.not.stringContaining('does not have'),
  });
});

test('after a move to a new phone, the failed backup names all accounts without keys, and what to do', async () => {
  stores.secure.clear();
  await AccountSecureStorage.storePin(PIN);
  const names = (await Accounts.getAllAccounts()).filter(hasOwnKey).map(nameWithAddress);
  expect(names).toHaveLength(2);
  await expect(BackupService.createBackup(PASSWORD, PIN)).rejects.toThrow(
    `account Rent: This phone does not have the keys of ${names.join(', ')}. Import each account with its recovery phrase, or delete it here.`,
  );
});

test('the backup fails if the key of a rekeyed account is lost, but not if it never had one', async () => {
  const { id } = (await Accounts.findAccountByAddress(bob))!;
  await AccountSecureStorage.deleteAccount(id);
  const expectRefusal = () =>
    expect(BackupService.createBackup(PASSWORD, PIN)).rejects.toThrow(
      'Failed to retrieve mnemonic for account Rent: This phone does not have the keys of Rent',
    );
  await expectRefusal();
  // Records of earlier versions have no `ownKind`
  await Accounts.updateAccountMetadata(id, (account) => ({ ...account, ownKind: undefined }));
  await expectRefusal();

  // Such a record of a rekeyed watch account
  await Accounts.updateAccountMetadata(id, (account) => ({
    ...account,
    originalOwner: false,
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
