import { person } from '~/devnet/people';
import { type CrashingStores, crashingStores } from '~/tests/support/crashingStores';
import { storeEarlierPin } from '~/tests/support/earlierPin';
import { readStartRoute } from '../../src/app/start/startRoute';
import { secureStorage } from '../../src/platform/adapters';
import { files } from '../../src/platform/files/files';
import { MultiAccountWalletService as Accounts } from '../../src/services/accounts/MultiAccountWalletService';
import { setUpPin } from '../../src/services/accounts/pinSetup';
import { BackupService } from '../../src/services/backup/BackupService';
import {
  performFullRestore,
  withCheckedBackup,
} from '../../src/services/backup/restore/fullRestore';
import { readFriends } from '../../src/services/friends/storedFriends';
import { AccountSecureStorage } from '../../src/services/keyStore/AccountSecureStorage';
import { hasOwnKey, rekeyedAccount } from '../../src/services/model/ownAccount';
import { watchDeletions } from '../../src/services/reset/accountTraces';
import { NetworkService } from '../../src/services/network/NetworkService';
import { resetWallet } from '../../src/services/reset/resetWallet';
import { SecureKeyManager } from '../../src/services/secure/SecureKeyManager';
import { journal } from '../../src/services/transactions/send/journal';
import { PASSWORD, entryOf, fileOf, openedWith } from './backupWallet';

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

describe('stopped or failing at any write of a restore', () => {
  const restart = AccountSecureStorage.clearPrivateKeyCache;
  /** Each id of the old wallet: with its own key, with another's, and with none. */
  const entries = () => [
    entryOf('alice', { id: ids[0] }),
    entryOf('carol', { id: ids[1], type: 'rekeyed', authAddress: person('alice').address }),
    entryOf('dave', { id: ids[2], type: 'watch' }),
    entryOf('savings'),
  ];
  const newWallet = addressesOf('alice', 'carol', 'dave', 'savings');

  test('the app has the old wallet or the new one, its keys alone, and the old PIN guards them', async () => {
    const seen = new Set<string>();
    await stores.interruptEachWrite(
      () => restore(entries()),
      async ({ kind, error }) => {
        const addresses = await openedWith(OLD_PIN);
        expect([oldWallet, newWallet]).toContainEqual(addresses);
        seen.add(addresses.join());
        // Whoever is told of a failure still has what they had
        if (kind === 'fail') expect(addresses).toEqual(error ? oldWallet : newWallet);
        const needed = (await Accounts.getAllAccounts()).filter(hasOwnKey).map(({ id }) => id);
        expect(storedKeyIds()).toEqual(needed.sort());
      },
      { restart },
    );
    expect(seen.size).toBe(2);
  });

  test('where a deleted app left its PIN, the app has no wallet or starts on the set-up', async () => {
    stores.wallet.clear();
    await stores.interruptEachWrite(
      () => restore(entries()),
      async () => {
        const route = await readStartRoute();
        expect(['Onboarding', 'SecuritySetup']).toContain(route);
        await setUpPin(NEW_PIN);
        expect(await openedWith(NEW_PIN)).toEqual(route === 'Onboarding' ? [] : newWallet);
      },
      { restart },
    );
  });
});

describe('a key whose address comes back without one', () => {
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
  ])('stays when the file lists it as %s, wherever the restore ends', async (_, kind, type) => {
    const entries = () => [entryOf('alice', { id: ids[2] }), { ...withoutKey, ...kind }];
    const newWallet = addressesOf('alice', 'dave');
    await stores.interruptEachWrite(
      () => restore(entries()),
      async () => {
        expect([oldWallet, newWallet]).toContainEqual(await openedWith(OLD_PIN));
        expect(await SecureKeyManager.getMnemonic(dave, OLD_PIN)).toBe(person('dave').mnemonic);
        const needed = (await Accounts.getAllAccounts()).filter(hasOwnKey).map(({ id }) => id);
        expect(storedKeyIds()).toEqual(needed.sort());
      },
      { restart: AccountSecureStorage.clearPrivateKeyCache },
    );
    expect(await openedWith(OLD_PIN)).toEqual(newWallet);
    expect(await Accounts.findAccountByAddress(dave)).toMatchObject({
      type,
      label: 'Imported Account 3',
    });
  });

  test('stays where an earlier version recorded the account as rekeyed, without a sign of its key', async () => {
    const rekeyed = { authAddress: alice, canSign: true };
    await Accounts.updateAccountMetadata(ids[2]!, (account) => ({
      ...rekeyedAccount(account, rekeyed),
      ownKind: undefined,
      originalOwner: false,
    }));
    await stores.interruptEachWrite(
      () => restore([entryOf('dave', { id: ids[2] })]),
      async () => {
        expect(await SecureKeyManager.getMnemonic(dave, OLD_PIN)).toBe(person('dave').mnemonic);
      },
    );
    await restore([{ ...withoutKey, type: 'watch' }]);
    expect(await openedWith(OLD_PIN)).toEqual([dave]);
  });

  test('stays behind the PIN that guards it: whoever writes such a file gets no other', async () => {
    await restore([{ ...withoutKey, type: 'watch' }, entryOf('carol')]);
    await expect(setUpPin(NEW_PIN)).rejects.toThrow('already has a wallet with a PIN');
    await restore([{ ...withoutKey, type: 'watch' }]);
    await expect(setUpPin(NEW_PIN)).rejects.toThrow('already has a wallet with a PIN');
    expect(await openedWith(OLD_PIN)).toEqual([dave]);
  });

  test('keeps its lock, which whoever writes such a file can not loosen', async () => {
    const settings = { security: { biometricEnabled: true, pinTimeout: 'never' } };
    const lock = async () => [
      await AccountSecureStorage.isBiometricEnabled(),
      await AccountSecureStorage.getPinTimeout(),
    ];
    await AccountSecureStorage.setPinTimeout(2);
    await restore([{ ...withoutKey, type: 'watch' }], { settings });
    expect(await lock()).toEqual([false, 2]);
    await restore([entryOf('carol')], { settings });
    expect(await lock()).toEqual([true, 'never']);
  });

  test('is not restored over while nobody can tell whether it is here', async () => {
    stores.makeUnreadable((key) => key === `zun_account_secret_${ids[2]}`);
    await expect(restore([{ ...withoutKey, type: 'watch' }])).rejects.toThrow('cannot be read');
    stores.makeUnreadable(() => false);
    expect(await openedWith(OLD_PIN)).toEqual(oldWallet);
  });
});

test('before a restore, the accounts are named whose keys it deletes, and what is rekeyed to them', async () => {
  await Accounts.updateAccountLabel(ids[1]!, 'Rent');
  await Accounts.addWatchAccount({ address: person('carol').address, label: 'Watched' });
  const file = await fileOf({ version: 1, accounts: [entryOf('alice', { type: 'watch' })] });
  const [alice, bob, dave] = oldWallet as [string, string, string];
  jest.spyOn(NetworkService.prototype, 'getAccountRekeyInfo').mockImplementation(async function (
    this: NetworkService,
    address,
  ) {
    if (this.getCurrentNetworkId() === 'algorand-mainnet') throw new Error('No answer');
    return address === alice ? { isRekeyed: true, authAddress: bob } : { isRekeyed: false };
  });
  const { lostKeys } = await BackupService.validateBackupFile(file, PASSWORD);
  const named = (label: string, address: string) =>
    `${label} (${address.slice(0, 6)}...${address.slice(-4)})`;
  expect(lostKeys).toMatchObject({
    names: [named('Rent', bob), named('Imported Account 3', dave)],
    dependents: {
      names: [`${named('Imported Account 1', alice)} on Zun Network`],
      silent: ['algorand-mainnet'],
    },
  });
});

test('the set-up may replace the old PIN after a restore, but only once no old key is left', async () => {
  const deleting = jest.mocked(secureStorage.deleteItem);
  const works = deleting.getMockImplementation()!;
  deleting.mockRejectedValue(new Error('The keystore is busy'));
  await restore([entryOf('carol')]);
  await expect(setUpPin(NEW_PIN)).rejects.toThrow('already has a wallet with a PIN');

  deleting.mockImplementation(works);
  await setUpPin(NEW_PIN);
  expect(await openedWith(NEW_PIN)).toEqual(addressesOf('carol'));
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
  await restore([entryOf('alice', { id: ids[0] }), entryOf('carol')]);
  await setUpPin(NEW_PIN);
  expect(await openedWith(NEW_PIN)).toEqual(addressesOf('alice', 'carol'));
  expect(storedKeyIds()).toHaveLength(2);
});

test('released keys go, and of the open payments those of accounts that are gone', async () => {
  const stop = watchDeletions();
  for (const address of addressesOf('alice', 'bob')) {
    const entry = { key: address, address, transactionId: address, signed: [], sentAt: 1 };
    await journal.add({ ...entry, state: 'submitted' });
  }
  await AccountSecureStorage.getPrivateKey(ids[1]!, OLD_PIN);
  await restore([entryOf('alice')]);
  stop();
  await expect(AccountSecureStorage.getPrivateKey(ids[1]!, OLD_PIN)).rejects.toThrow('not found');
  expect(await journal.findUnsettled({ key: person('bob').address })).toBeUndefined();
  // Forgetting this one would let it be paid twice
  expect(await journal.findUnsettled({ key: person('alice').address })).toBeDefined();
});

test('a reset deletes the backup files that the app still has', async () => {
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

const plain = (text: string) => () => files.writeTemporary('picked', 'any.zunbackup', text);
const holding = (entry: unknown) => () =>
  fileOf({ version: 1, accounts: [entryOf('carol'), entry] });

test.each<[string, () => Promise<string>, string?]>([
  ['wrong password or corrupted file', holding(entryOf('savings')), 'wrong horse'],
  ['Invalid backup file format', plain('{"format":')],
  ['Not a valid Zun Wallet backup file', plain('null')],
  ['Invalid backup structure', () => fileOf({ version: 1, accounts: { length: 1 } })],
  ['Invalid backup structure', () => fileOf(null)],
  ['Account 2 of this backup is damaged', holding(null)],
  [
    'has an invalid recovery phrase',
    holding(entryOf('savings', { mnemonic: 'abandon '.repeat(25) })),
  ],
  ['has an invalid recovery phrase', holding(entryOf('savings', { type: 'rekeyed', mnemonic: 7 }))],
  ['has an invalid address', holding({ type: 'watch', address: '../../v2/status' })],
  [
    'has an invalid auth address',
    holding(entryOf('savings', { type: 'rekeyed', authAddress: {} })),
  ],
])(
  '"%s" is said before the confirmation, and nothing changes',
  async (message, write, password = PASSWORD) => {
    const [uri, before] = [await write(), contents()];
    await expect(BackupService.validateBackupFile(uri, password)).rejects.toThrow(message);
    await expect(BackupService.restoreBackup(uri, password)).rejects.toThrow(message);
    expect(contents()).toEqual(before);
  },
);

test('ids, keys and names of a hostile file are not taken at its word', async () => {
  const twice = 'account_1_twice';
  await restore([
    entryOf('alice', { type: 'watch', id: 'kek', publicKey: '00', label: 7, color: 'url(x)' }),
    entryOf('bob', { type: 'watch' }),
    entryOf('bob', { id: twice, address: person('dave').address }),
    entryOf('carol', { id: twice, createdAt: {} }),
    entryOf('dave', { mnemonic: undefined }),
    entryOf('dave', { type: 'remote_signer', signerDeviceId: 'signer' }),
    entryOf('dave', { type: 'multisig' }),
  ]);
  await Accounts.deleteAccount((await Accounts.getAllAccounts())[0]!.id);
  expect(await openedWith(OLD_PIN)).toEqual(addressesOf('bob', 'carol'));
  expect(await Accounts.getAllAccounts()).toMatchObject([
    { id: twice, type: 'standard' },
    { id: expect.not.stringContaining(twice), createdAt: expect.any(String) },
  ]);

  const label = `Savings\n\nNothing is lost.${'!'.repeat(999)}`;
  await restore([entryOf('alice', { label })], { friends: [] });
  const [named] = await Accounts.getAllAccounts();
  expect(named!.label).toMatch(/^Savings Nothing is lost\.!+…$/);
  expect(named!.label).toHaveLength(50);

  await restore([entryOf('bob')]);
  await restore([entryOf('alice', { type: 'watch', publicKey: '00', label: 7, color: 'url(x)' })]);
  const [watched] = await Accounts.getAllAccounts();
  expect(watched).not.toHaveProperty('label');
  expect(watched).toMatchObject({
    publicKey: Buffer.from(person('alice').secretKey.slice(32)).toString('hex'),
    color: expect.stringMatching(/^#/),
  });
});

test('unusable settings and friends give way to the defaults', async () => {
  stores.app.set('zun_selected_network', 'algorand-mainnet');
  const { address } = person('carol');
  const summary = await restore([entryOf('carol')], {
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
