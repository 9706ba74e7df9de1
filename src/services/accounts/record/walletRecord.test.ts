/*
 * Tests how the stored wallet record is read, migrated, repaired and deleted, all through the
 * public account service. Typically a test puts raw text into one of the two stores, triggers a
 * read, and compares the returned wallet with what is stored afterwards. The tests that interrupt
 * writes check that no key or record is lost at any step in between.
 */
import { bytesToHex } from '@noble/hashes/utils.js';

import { type CrashingStores, crashingStores } from '~/tests/support/crashingStores';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { SecureKeyManager } from '@/services/secure/SecureKeyManager';
import { AccountRetrievalError } from '@/services/model/errors';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';

/**
 * Both stores use this key. It must equal the one in `walletRecord.ts`, or the tests would prepare
 * a record that is never read.
 */
const KEY = 'zun_wallet_metadata';
const PIN = '482915';
const { account: owner, mnemonic } = Accounts.generateWallet();
const address = owner.address;
const publicKey = bytesToHex(owner.publicKey);
const common = { id: 'account_1', address, publicKey, color: '#FF6B6B', isHidden: false };
/**
 * A record of an earlier version, with the phrase in its text and only some of the settings. The
 * field `unknown` checks that data the code doesn't know survives a rewrite.
 */
const stored = {
  id: 'wallet_1',
  version: '1.0',
  accounts: [{ ...common, type: 'standard', mnemonic, hasBackup: true, unknown: 7 }],
  activeAccountId: 'account_1',
  settings: { numberLocale: 'de-DE', notifications: { priceAlerts: false } },
};

let stores: CrashingStores;
beforeEach(() => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  stores = crashingStores();
});
afterEach(() => jest.restoreAllMocks());

const storedText = () => stores.wallet.get(KEY) ?? '';

test('without a record there is no wallet, and changes are rejected', async () => {
  expect(await Accounts.getCurrentWallet()).toBeNull();
  expect(await Accounts.getAllAccounts()).toEqual([]);
  expect(await Accounts.findAccountByAddress(address)).toBeNull();
  for (const change of [
    () => Accounts.getAccount('x'),
    () => Accounts.updateAccountLabel('x', 'y'),
    () => Accounts.setActiveAccount('x'),
    () => Accounts.deleteAccount('x'),
    () => Accounts.updateAccountMetadata('x', (account) => account),
  ]) {
    await expect(change()).rejects.toThrow('No wallet found');
  }
});

test.each(['wallet', 'secure'] as const)(
  'recovery phrases in an old record in the %s store are removed when it is first read',
  async (store) => {
    stores[store].set(KEY, JSON.stringify(stored));
    const wallet = await Accounts.getCurrentWallet();
    expect(wallet?.accounts).toEqual([{ ...stored.accounts[0], mnemonic: '' }]);
    // The stored settings are spread over the defaults, so `de-DE` stays and the missing currency
    // becomes `USD`.
    expect(wallet?.settings).toMatchObject({
      numberLocale: 'de-DE',
      currency: 'USD',
      notifications: { priceAlerts: false },
    });
    expect(JSON.parse(storedText()).accounts).toEqual(wallet?.accounts);
    // A copy left here would be read again whenever the wallet store has no record.
    expect(stores.secure.has(KEY)).toBe(false);
  },
);

test('a recovery phrase is removed from an old record only after its key is stored', async () => {
  await AccountSecureStorage.storePin(PIN);
  // This phrase fails validation, so no key is stored for it. It must not stop the migration of
  // the other account.
  const noPhrase = { ...common, id: 'account_2', type: 'standard', mnemonic: 'not a phrase' };
  const accounts = [...stored.accounts, noPhrase];
  stores.wallet.set(KEY, JSON.stringify({ ...stored, accounts }));
  await stores.interruptEachWrite(
    () => Accounts.getCurrentWallet(),
    async () => {
      // If the record were cleaned before the key was written, an interruption between the two
      // would lose the phrase, and this would fail.
      expect(await SecureKeyManager.getMnemonic(address, PIN)).toBe(mnemonic);
      expect(storedText()).not.toContain(mnemonic);
    },
    { restart: AccountSecureStorage.clearPrivateKeyCache },
  );
});

test('an invalid address is restored from a valid public key', async () => {
  // Only the first public key can be encoded as an address. `abcd` is just two bytes, so the
  // second account keeps its broken address instead of making the whole record unreadable.
  const accounts = [
    { ...common, type: 'watch', address: 'broken' },
    { ...common, type: 'watch', id: 'account_2', address: 'broken', publicKey: 'abcd' },
  ];
  stores.wallet.set(KEY, JSON.stringify({ ...stored, accounts }));
  const addresses = (await Accounts.getAllAccounts()).map((account) => account.address);
  expect(addresses).toEqual([address, 'broken']);
  expect(storedText()).toContain(address);
});

test('if the active account does not exist, the first account is active', async () => {
  stores.wallet.set(KEY, JSON.stringify({ ...stored, activeAccountId: 'gone' }));
  expect((await Accounts.getCurrentWallet())?.activeAccountId).toBe(stored.accounts[0]!.id);
});

test('an unreadable record is reported as an error and not replaced', async () => {
  stores.wallet.set(KEY, JSON.stringify(stored));
  stores.makeUnreadable((key) => key === KEY);
  await expect(Accounts.getCurrentWallet()).rejects.toThrow(AccountRetrievalError);
  // The change fails while loading the record, before it gets a `store` to write with, so the
  // stored text stays as it was.
  await expect(Accounts.addWatchAccount({ address })).rejects.toThrow('Could not read the wallet');
  expect(storedText()).toBe(JSON.stringify(stored));
});

test('reading fails if the repaired record cannot be written', async () => {
  stores.wallet.set(KEY, JSON.stringify(stored));
  await stores.interruptEachWrite(
    () => Accounts.getCurrentWallet(),
    async ({ write, error }) => {
      // Later failures need not reject: `writeWallet` ignores it if the copy in the secure store
      // can't be deleted.
      if (write === 1) expect(error).toBeDefined();
    },
  );
});

describe('a damaged record', () => {
  // The cut only hits the settings at the end, so the text is no longer JSON but still contains
  // the phrase.
  const damaged = JSON.stringify(stored).slice(0, -20);

  // `parseWallet` rejects all three: the first is not JSON, the second has an account without an
  // id, and the empty text counts as damaged because only null means that there is no record.
  test.each([
    ['truncated', damaged],
    ['incomplete', '{"accounts":[null]}'],
    ['empty', ''],
  ])(
    'that is %s is archived, and the wallet is rebuilt from the stored keys',
    async (_, damaged) => {
      await AccountSecureStorage.storePin(PIN);
      const account = await Accounts.importStandardAccount({ mnemonic, label: 'Mine' });
      stores.wallet.set(KEY, damaged);
      await stores.interruptEachWrite(
        () => Accounts.getCurrentWallet(),
        async () => {
          // The empty text contains no id or label, so both have to come from what is stored
          // besides the record.
          expect(await Accounts.getAllAccounts()).toMatchObject([
            { id: account.id, address, publicKey, label: 'Mine', type: 'standard', mnemonic: '' },
          ]);
          // The read above may run the recovery again after an interruption. The same text must
          // still be archived only once.
          expect(JSON.parse(stores.secure.get(`${KEY}_damaged`)!)).toEqual([damaged]);
        },
      );
    },
  );

  // The list is missing, cut off, or contains a number where an id belongs.
  test.each([undefined, '["account_', '[7]'])(
    'loses no keys, even if the account list is %s',
    async (list) => {
      await AccountSecureStorage.storePin(PIN);
      await Accounts.importStandardAccount({ mnemonic });
      stores.wallet.set(KEY, damaged);
      if (list) stores.wallet.set('zun_account_list', list);
      else stores.wallet.delete('zun_account_list');
      // If the damaged record simply counted as no wallet, this change would clear the earlier key
      // as an orphaned one before storing the new account.
      await Accounts.createStandardAccount({});
      expect(await SecureKeyManager.getMnemonic(address, PIN)).toBe(mnemonic);
    },
  );

  test.each(['wallet', 'secure'] as const)(
    'in the %s store can be replaced by a new wallet if no key is stored, but is archived',
    async (store) => {
      stores[store].set(KEY, damaged);
      expect(await Accounts.getCurrentWallet()).toBeNull();
      // The phrase is still in the damaged text, so that text may only remain in the secure store.
      expect([...stores.wallet.values()].join()).not.toContain(mnemonic);
      await Accounts.addWatchAccount({ address });
      expect(await Accounts.getAccountCount()).toBe(1);
      expect(JSON.parse(stores.secure.get(`${KEY}_damaged`)!)).toEqual([damaged]);
    },
  );
});

test('clearAllWallets deletes all copies of the record', async () => {
  // Reading this damaged text leaves an archived copy, and the old record is then added to the
  // secure store. If that record were left behind, the next read would restore the wallet from it.
  stores.wallet.set(KEY, '{');
  await Accounts.getCurrentWallet();
  stores.secure.set(KEY, JSON.stringify(stored));
  await Accounts.clearAllWallets();
  expect(await Accounts.getCurrentWallet()).toBeNull();
  expect([...stores.wallet.keys(), ...stores.secure.keys()]).toEqual([]);
});
