import { person } from '~/devnet/people';
import { type CrashingStores, crashingStores } from '~/tests/support/crashingStores';
import { storeEarlierPin } from '~/tests/support/earlierPin';
import { journalEntry } from '~/tests/support/journalEntry';
import { readStartRoute } from '../../src/app/start/startRoute';
import { secureStorage } from '../../src/platform/adapters';
import { files } from '../../src/platform/files/files';
import { MultiAccountWalletService as Accounts } from '../../src/services/accounts/MultiAccountWalletService';
import { deletePinOfReplacedWallet, setUpPin } from '../../src/services/accounts/pinSetup';
import { findMissingKeys } from '../../src/services/accounts/record/missingKeys';
import { BackupService } from '../../src/services/backup/BackupService';
import {
  performFullRestore,
  withCheckedBackup,
} from '../../src/services/backup/restore/fullRestore';
import { readFriends } from '../../src/services/friends/storedFriends';
import { AccountSecureStorage } from '../../src/services/keyStore/AccountSecureStorage';
import { hasOwnKey, rekeyedAccount } from '../../src/services/model/ownAccount';
import { deleteDataWithAccounts } from '../../src/services/reset/deleteDataWithAccounts';
import { NetworkService } from '../../src/services/network/NetworkService';
import { resetWallet } from '../../src/services/reset/resetWallet';
import { SecureKeyManager } from '../../src/services/secure/SecureKeyManager';
import { journal } from '../../src/services/transactions/send/journal/journal';
import { PASSWORD, accountEntry, writeBackup, unlockAllKeys } from './backupWallet';

const [OLD_PIN, NEW_PIN] = ['135791', '246802'];
const addressesOf = (...names: string[]) => names.map((name) => person(name).address);
const oldWallet = addressesOf('alice', 'bob', 'dave');
let stores: CrashingStores;
let ids: string[];

const contents = () => [stores.secure, stores.wallet, stores.app].map((store) => [...store]);
const storedKeyIds = () =>
  [...stores.secure.keys()]
    .flatMap((key) => key.match(/^zun_account_secret_(.*)/)?.[1] ?? [])
    .sort();
const restore = (accounts: unknown[], more: object = {}) =>
  withCheckedBackup({ version: 1, accounts, ...more }, performFullRestore);

beforeEach(async () => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  stores = crashingStores();
  for (const name of ['alice', 'bob', 'dave']) {
    await Accounts.importStandardAccount({ mnemonic: person(name).mnemonic });
  }
  await storeEarlierPin(OLD_PIN);
  ids = (await Accounts.getAllAccounts()).map(({ id }) => id);
});
afterEach(() => jest.restoreAllMocks());

describe('a restore that is interrupted or fails at any write', () => {
  const restart = AccountSecureStorage.clearPrivateKeyCache;
  /** Reuses the ids of the old wallet: with the same key, with another one, and without a key. */
  const entries = () => [
    accountEntry('alice', { id: ids[0] }),
    accountEntry('carol', { id: ids[1], type: 'rekeyed', authAddress: person('alice').address }),
    accountEntry('dave', { id: ids[2], type: 'watch' }),
    accountEntry('savings'),
  ];
  const newWallet = addressesOf('alice', 'carol', 'dave', 'savings');

  test('leaves either the old or the new wallet, with only its keys, protected by the old PIN', async () => {
    const seen = new Set<string>();
    await stores.interruptEachWrite(
      () => restore(entries()),
      async ({ kind, error }) => {
        const addresses = await unlockAllKeys(OLD_PIN);
        expect([oldWallet, newWallet]).toContainEqual(addresses);
        seen.add(addresses.join());
        // An error means that the old wallet is unchanged
        if (kind === 'fail') expect(addresses).toEqual(error ? oldWallet : newWallet);
        const needed = (await Accounts.getAllAccounts()).filter(hasOwnKey).map(({ id }) => id);
        expect(storedKeyIds()).toEqual(needed.sort());
      },
      { restart },
    );
    expect(seen.size).toBe(2);
  });

  test('leaves no wallet or one that needs a PIN, if a deleted app left only its PIN', async () => {
    stores.wallet.clear();
    await stores.interruptEachWrite(
      () => restore(entries()),
      async () => {
        const route = await readStartRoute();
        expect(['Onboarding', 'SecuritySetup']).toContain(route);
        await setUpPin(NEW_PIN);
        expect(await unlockAllKeys(NEW_PIN)).toEqual(route === 'Onboarding' ? [] : newWallet);
      },
      { restart },
    );
  });

  test('opens with the security setup until there is a new PIN, even if all accounts are only watched', async () => {
    await resetWallet();
    const watched = [accountEntry('dave', { type: 'watch' })];
    await stores.interruptEachWrite(
      () => restore(watched),
      async () => expect(['Onboarding', 'SecuritySetup']).toContain(await readStartRoute()),
    );
    await stores.interruptEachWrite(
      () => setUpPin(NEW_PIN),
      async ({ error }) => {
        const isSet = await AccountSecureStorage.verifyPin(NEW_PIN);
        expect(await readStartRoute()).toBe(isSet ? 'Main' : 'SecuritySetup');
        if (!error) expect(isSet).toBe(true);
      },
    );
    expect(await Accounts.getCurrentWallet()).not.toHaveProperty('isPinToBeSet');
  });
});

describe('a key whose account has no key in the backup', () => {
  const dave = person('dave').address;
  const alice = person('alice').address;
  const withoutKey = { address: dave, id: 'account_7_new', label: 'Savings' };
  const onSigner = { signerDeviceId: 'this-phone', pairedAt: '2026-01-01T00:00:00.000Z' };

  test.each<[string, object, string]>([
    ['only watched', { type: 'watch' }, 'standard'],
    ['on a signer phone', { type: 'remote_signer', ...onSigner }, 'standard'],
    ['on a Ledger', { type: 'ledger', deviceId: 'usb', derivationIndex: 0 }, 'standard'],
    ['rekeyed', { type: 'rekeyed', authAddress: alice }, 'rekeyed'],
    [
      'rekeyed and on a signer phone',
      { type: 'rekeyed', authAddress: alice, ...onSigner },
      'rekeyed',
    ],
  ])(
    'is kept when the backup lists the account as %s, even if the restore is interrupted',
    async (_, kind, type) => {
      const entries = () => [accountEntry('alice', { id: ids[2] }), { ...withoutKey, ...kind }];
      const newWallet = addressesOf('alice', 'dave');
      await stores.interruptEachWrite(
        () => restore(entries()),
        async () => {
          expect([oldWallet, newWallet]).toContainEqual(await unlockAllKeys(OLD_PIN));
          expect(await SecureKeyManager.getMnemonic(dave, OLD_PIN)).toBe(person('dave').mnemonic);
          const needed = (await Accounts.getAllAccounts()).filter(hasOwnKey).map(({ id }) => id);
          expect(storedKeyIds()).toEqual(needed.sort());
        },
        { restart: AccountSecureStorage.clearPrivateKeyCache },
      );
      expect(await unlockAllKeys(OLD_PIN)).toEqual(newWallet);
      expect(await Accounts.findAccountByAddress(dave)).toMatchObject({
        type,
        label: 'Imported Account 3',
      });
    },
  );

  test('is kept when an earlier version recorded the account as rekeyed, without a hint of its key', async () => {
    const rekeyed = { authAddress: alice, canSign: true };
    await Accounts.updateAccountMetadata(ids[2]!, (account) => ({
      ...rekeyedAccount(account, rekeyed),
      ownKind: undefined,
      originalOwner: false,
    }));
    await stores.interruptEachWrite(
      () => restore([accountEntry('dave', { id: ids[2] })]),
      async () => {
        expect(await SecureKeyManager.getMnemonic(dave, OLD_PIN)).toBe(person('dave').mnemonic);
      },
    );
    await restore([{ ...withoutKey, type: 'watch' }]);
    expect(await unlockAllKeys(OLD_PIN)).toEqual([dave]);
  });

  test('stays protected by the old PIN: such a backup does not allow a new one', async () => {
    await restore([{ ...withoutKey, type: 'watch' }, accountEntry('carol')]);
    await expect(setUpPin(NEW_PIN)).rejects.toThrow('already has a wallet with a PIN');
    await restore([{ ...withoutKey, type: 'watch' }]);
    await expect(setUpPin(NEW_PIN)).rejects.toThrow('already has a wallet with a PIN');
    await deletePinOfReplacedWallet();
    expect(await unlockAllKeys(OLD_PIN)).toEqual([dave]);
  });

  test('keeps its lock settings: such a backup cannot weaken them', async () => {
    const settings = { security: { biometricEnabled: true, pinTimeout: 'never' } };
    const lock = async () => [
      await AccountSecureStorage.isBiometricEnabled(),
      await AccountSecureStorage.getPinTimeout(),
    ];
    await AccountSecureStorage.setPinTimeout(2);
    await restore([{ ...withoutKey, type: 'watch' }], { settings });
    expect(await lock()).toEqual([false, 2]);
    await restore([accountEntry('carol')], { settings });
    expect(await lock()).toEqual([true, 'never']);
  });

  test('is still called missing if only the old phone has it, also while another key signs', async () => {
    const rekeyed = { authAddress: alice, canSign: true };
    const missing = async () => (await findMissingKeys()).map(({ address }) => address);
    await AccountSecureStorage.deleteAccount(ids[2]!);
    await restore([{ ...withoutKey, type: 'watch' }, accountEntry('carol')]);
    expect(await missing()).toEqual([dave]);
    const { id } = (await Accounts.findAccountByAddress(dave))!;
    await Accounts.updateAccountMetadata(id, (account) => rekeyedAccount(account, rekeyed));
    for (const kind of [{ type: 'rekeyed', ...rekeyed }, { type: 'watch' }]) {
      await restore([{ ...withoutKey, ...kind }]);
      expect(await missing()).toEqual([dave]);
    }
    await restore([{ ...withoutKey, type: 'remote_signer', ...onSigner }]);
    expect(await missing()).toEqual([]);
  });

  test('prevents the restore while it cannot be read', async () => {
    stores.makeUnreadable((key) => key === `zun_account_secret_${ids[2]}`);
    await expect(restore([{ ...withoutKey, type: 'watch' }])).rejects.toThrow('cannot be read');
    stores.makeUnreadable(() => false);
    expect(await unlockAllKeys(OLD_PIN)).toEqual(oldWallet);
  });
});

test('before a restore, the accounts whose keys it deletes are listed, with the accounts that are rekeyed to them', async () => {
  await Accounts.updateAccountLabel(ids[1]!, 'Rent');
  await Accounts.addWatchAccount({ address: person('carol').address, label: 'Watched' });
  // The key of the last one is missing, as after a move to a new phone: only the list still says that the old one has it
  await AccountSecureStorage.deleteAccount(ids[2]!);
  const file = await writeBackup({
    version: 1,
    accounts: [accountEntry('alice', { type: 'watch' })],
  });
  const [alice, bob, dave] = oldWallet as [string, string, string];
  jest.spyOn(NetworkService.prototype, 'getNodeAccount').mockImplementation(async function (
    this: NetworkService,
    address,
  ) {
    if (this.getCurrentNetworkId() === 'algorand-mainnet') throw new Error('No answer');
    const authAddress = address === alice ? bob : address === bob ? dave : undefined;
    return { amount: 0n, minBalance: 0n, holdings: [], authAddress, round: 1 };
  });
  const { lostKeys } = await BackupService.validateBackupFile(file, PASSWORD);
  const named = (label: string, address: string) =>
    `${label} (${address.slice(0, 6)}...${address.slice(-4)})`;
  expect(lostKeys).toMatchObject({
    names: [named('Rent', bob), named('Imported Account 3', dave)],
    dependents: {
      // Of two that are deleted together, one may need the phrase of the other
      names: [
        [`${named('Imported Account 1', alice)} on Zun Network`],
        [`${named('Rent', bob)} on Zun Network`],
      ],
      unansweredNetworks: ['algorand-mainnet'],
    },
  });
});

test('after a restore the app restarts with the security setup, but only once all old keys are deleted', async () => {
  const deleting = jest.mocked(secureStorage.deleteItem);
  const deleteItem = deleting.getMockImplementation()!;
  deleting.mockRejectedValue(new Error('The keystore is busy'));
  await restore([accountEntry('carol')]);
  await deletePinOfReplacedWallet();
  expect(await readStartRoute()).toBe('Main');

  deleting.mockImplementation(deleteItem);
  await deletePinOfReplacedWallet();
  expect(await readStartRoute()).toBe('SecuritySetup');
  await setUpPin(NEW_PIN);
  expect(await unlockAllKeys(NEW_PIN)).toEqual(addressesOf('carol'));
  expect(storedKeyIds()).toHaveLength(1);
});

test.each<[string, () => unknown]>([
  ['list of keys', () => stores.wallet.set('zun_account_list', '["account_')],
  ['record', () => stores.wallet.set('zun_wallet_metadata', '{"accounts":')],
  ['key', () => stores.secure.set(`zun_account_secret_${ids[0]}`, '{')],
  ['installation key', () => stores.secure.delete('zun_account_kek')],
  ['plain store', () => stores.wallet.forEach((_, key) => stores.wallet.set(key, '{'))],
])('a wallet with a damaged %s is restored', async (_, damage) => {
  damage();
  await restore([accountEntry('alice', { id: ids[0] }), accountEntry('carol')]);
  await setUpPin(NEW_PIN);
  expect(await unlockAllKeys(NEW_PIN)).toEqual(addressesOf('alice', 'carol'));
  expect(storedKeyIds()).toHaveLength(2);
});

test('a restore keeps the number format, which backups do not contain', async () => {
  await Accounts.updateSettings({ numberLocale: 'de-DE' });
  await restore([accountEntry('carol')]);
  expect((await Accounts.getCurrentWallet())!.settings.numberLocale).toBe('de-DE');
});

test('a restore clears decrypted keys, and the pending payments of removed accounts', async () => {
  const stop = deleteDataWithAccounts();
  for (const address of addressesOf('alice', 'bob')) {
    await journal.add(journalEntry({ address, transactionId: address }));
  }
  await AccountSecureStorage.getPrivateKey(ids[1]!, OLD_PIN);
  await restore([accountEntry('alice')]);
  stop();
  await expect(AccountSecureStorage.getPrivateKey(ids[1]!, OLD_PIN)).rejects.toThrow('not found');
  // Without this record the payment could be made twice
  expect(await journal.findAll()).toMatchObject([{ address: person('alice').address }]);
});

test('a reset deletes the temporary backup files', async () => {
  const { fileUri } = await BackupService.createBackup(PASSWORD, OLD_PIN);
  await files.read(fileUri);
  await resetWallet();
  await expect(files.read(fileUri)).rejects.toThrow();
});

test('a backup without accounts leaves no wallet and no key', async () => {
  await restore([]);
  expect(await Accounts.getCurrentWallet()).toBeNull();
  expect(storedKeyIds()).toEqual([]);
});

const rawFile = (text: string) => () => files.writeTemporary('picked', 'any.zunbackup', text);
const backupWith = (entry: unknown) => () =>
  writeBackup({ version: 1, accounts: [accountEntry('carol'), entry] });

test.each<[string, () => Promise<string>, string?]>([
  ['wrong password or corrupted file', backupWith(accountEntry('savings')), 'wrong horse'],
  ['Invalid backup file format', rawFile('{"format":')],
  ['Not a valid Zun Wallet backup file', rawFile('null')],
  ['Invalid backup structure', () => writeBackup({ version: 1, accounts: { length: 1 } })],
  ['Invalid backup structure', () => writeBackup(null)],
  ['Account 2 of this backup is damaged', backupWith(null)],
  [
    'has an invalid recovery phrase',
    backupWith(accountEntry('savings', { mnemonic: 'abandon '.repeat(25) })),
  ],
  [
    'has an invalid recovery phrase',
    backupWith(accountEntry('savings', { type: 'rekeyed', mnemonic: 7 })),
  ],
  ['has an invalid address', backupWith({ type: 'watch', address: '../../v2/status' })],
  [
    'has an invalid auth address',
    backupWith(accountEntry('savings', { type: 'rekeyed', authAddress: {} })),
  ],
])(
  '"%s" is reported before the confirmation, and nothing changes',
  async (message, write, password = PASSWORD) => {
    const [uri, before] = [await write(), contents()];
    await expect(BackupService.validateBackupFile(uri, password)).rejects.toThrow(message);
    await expect(BackupService.restoreBackup(uri, password)).rejects.toThrow(message);
    expect(contents()).toEqual(before);
  },
);

test('ids, keys and names in a malicious backup are not trusted', async () => {
  const duplicateId = 'account_1_twice';
  await restore([
    accountEntry('alice', { type: 'watch', id: 'kek', publicKey: '00', label: 7, color: 'url(x)' }),
    accountEntry('bob', { type: 'watch' }),
    accountEntry('bob', { id: duplicateId, address: person('dave').address }),
    accountEntry('carol', { id: duplicateId, createdAt: {} }),
    accountEntry('dave', { mnemonic: undefined }),
    accountEntry('dave', { type: 'remote_signer', signerDeviceId: 'signer' }),
    accountEntry('dave', { type: 'multisig' }),
  ]);
  await Accounts.deleteAccount((await Accounts.getAllAccounts())[0]!.id);
  expect(await unlockAllKeys(OLD_PIN)).toEqual(addressesOf('bob', 'carol'));
  expect(await Accounts.getAllAccounts()).toMatchObject([
    { id: duplicateId, type: 'standard' },
    { id: expect.not.stringContaining(duplicateId), createdAt: expect.any(String) },
  ]);

  const label = `Savings\n\nNothing is lost.${'!'.repeat(999)}`;
  await restore([accountEntry('alice', { label })], { friends: [] });
  const [named] = await Accounts.getAllAccounts();
  expect(named!.label).toMatch(/^Savings Nothing is lost\.!+…$/);
  expect(named!.label).toHaveLength(50);

  await restore([accountEntry('bob')]);
  await restore([
    accountEntry('alice', { type: 'watch', publicKey: '00', label: 7, color: 'url(x)' }),
  ]);
  const [watched] = await Accounts.getAllAccounts();
  expect(watched).not.toHaveProperty('label');
  expect(watched).toMatchObject({
    publicKey: Buffer.from(person('alice').secretKey.slice(32)).toString('hex'),
    color: expect.stringMatching(/^#/),
  });
});

test('invalid settings are replaced by the defaults, and invalid friends are ignored', async () => {
  stores.app.set('zun_selected_network', 'algorand-mainnet');
  const { address } = person('carol');
  const summary = await restore([accountEntry('carol')], {
    settings: {
      theme: { mode: 'pink', nftTheme: { nftData: { nftName: {} } }, overlayIntensity: 9 },
      security: { pinTimeout: 0.0001, biometricEnabled: 'yes' },
      network: '__proto__',
      assetFilters: { sortBy: {}, valueThreshold: '5' },
      remoteSigner: {
        appMode: 7,
        signerConfig: [],
        pairedSigners: [null, { deviceId: 'a', pairedAt: 1, addresses: [7] }],
      },
    },
    friends: [
      7,
      { ilumoName: 'x.zun', address: 'x' },
      { ilumoName: 'KC7YIE...4M3E', address },
      { ilumoName: 'b\u043Eb.zun', address },
      { ilumoName: 'c.zun', address, avatar: 7 },
    ],
    experimental: 'on',
  });
  expect([...stores.app.keys()].sort()).toEqual([
    '@friends/list',
    '@zun_remote_signer_mode',
    'experimental-features',
    'zun_pin_timeout_minutes',
  ]);
  expect(await AccountSecureStorage.getPinTimeout()).toBe(5);
  expect(await AccountSecureStorage.isBiometricEnabled()).toBe(false);
  expect((await readFriends()).map(({ ilumoName, avatar }) => [ilumoName, avatar])).toEqual([
    ['c.zun', undefined],
  ]);
  expect(summary).toMatchObject({ friendsCount: 1, settingsRestored: true });
});
