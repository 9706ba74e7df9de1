import { bytesToHex } from '@noble/hashes/utils.js';

import { type CrashingStores, crashingStores } from '~/tests/support/crashingStores';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { SecureKeyManager } from '@/services/secure/SecureKeyManager';
import { AccountRetrievalError } from '@/services/model/errors';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';

const KEY = 'zun_wallet_metadata';
const PIN = '482915';
const { account: owner, mnemonic } = Accounts.generateWallet();
const address = owner.address;
const publicKey = bytesToHex(owner.publicKey);
const common = { id: 'account_1', address, publicKey, color: '#FF6B6B', isHidden: false };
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

test('without a record there is no wallet, and nothing to change', async () => {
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
  'recovery phrases of an older record in the %s store are gone after its first read',
  async (place) => {
    stores[place].set(KEY, JSON.stringify(stored));
    const wallet = await Accounts.getCurrentWallet();
    expect(wallet?.accounts).toEqual([{ ...stored.accounts[0], mnemonic: '' }]);
    expect(wallet?.settings).toMatchObject({
      numberLocale: 'de-DE',
      currency: 'USD',
      notifications: { priceAlerts: false },
    });
    expect(JSON.parse(storedText()).accounts).toEqual(wallet?.accounts);
    expect(stores.secure.has(KEY)).toBe(false);
  },
);

test('a phrase that was the only copy of its key is gone only once the key is stored', async () => {
  await AccountSecureStorage.storePin(PIN);
  const noPhrase = { ...common, id: 'account_2', type: 'standard', mnemonic: 'not a phrase' };
  const accounts = [...stored.accounts, noPhrase];
  stores.wallet.set(KEY, JSON.stringify({ ...stored, accounts }));
  await stores.interruptEachWrite(
    () => Accounts.getCurrentWallet(),
    async () => {
      expect(await SecureKeyManager.getMnemonic(address, PIN)).toBe(mnemonic);
      expect(storedText()).not.toContain(mnemonic);
    },
    { restart: AccountSecureStorage.clearPrivateKeyCache },
  );
});

test('a broken address is restored from the public key, where there is one', async () => {
  const accounts = [
    { ...common, type: 'watch', address: 'broken' },
    { ...common, type: 'watch', id: 'account_2', address: 'broken', publicKey: 'abcd' },
  ];
  stores.wallet.set(KEY, JSON.stringify({ ...stored, accounts }));
  const addresses = (await Accounts.getAllAccounts()).map((account) => account.address);
  expect(addresses).toEqual([address, 'broken']);
  expect(storedText()).toContain(address);
});

test('a record whose active account is in none of its accounts shows the first one', async () => {
  stores.wallet.set(KEY, JSON.stringify({ ...stored, activeAccountId: 'gone' }));
  expect((await Accounts.getCurrentWallet())?.activeAccountId).toBe(stored.accounts[0]!.id);
});

test('a record that can not be read is never taken for none nor written over', async () => {
  stores.wallet.set(KEY, JSON.stringify(stored));
  stores.makeUnreadable((key) => key === KEY);
  await expect(Accounts.getCurrentWallet()).rejects.toThrow(AccountRetrievalError);
  await expect(Accounts.addWatchAccount({ address })).rejects.toThrow('Could not read the wallet');
  expect(storedText()).toBe(JSON.stringify(stored));
});

test('a repair that can not be written fails the read', async () => {
  stores.wallet.set(KEY, JSON.stringify(stored));
  await stores.interruptEachWrite(
    () => Accounts.getCurrentWallet(),
    async ({ write, error }) => {
      if (write === 1) expect(error).toBeDefined();
    },
  );
});

describe('a damaged record', () => {
  const damaged = JSON.stringify(stored).slice(0, -20);

  test.each([
    ['cut off', damaged],
    ['full of gaps', '{"accounts":[null]}'],
    ['empty', ''],
  ])('that is %s is kept aside, and accounts with a key are found again', async (_, damaged) => {
    await AccountSecureStorage.storePin(PIN);
    const account = await Accounts.importStandardAccount({ mnemonic, label: 'Mine' });
    stores.wallet.set(KEY, damaged);
    await stores.interruptEachWrite(
      () => Accounts.getCurrentWallet(),
      async () => {
        expect(await Accounts.getAllAccounts()).toMatchObject([
          { id: account.id, address, publicKey, label: 'Mine', type: 'standard', mnemonic: '' },
        ]);
        expect(JSON.parse(stores.secure.get(`${KEY}_damaged`)!)).toEqual([damaged]);
      },
    );
  });

  test.each([undefined, '["account_', '[7]'])(
    'loses no key when the key store’s list is %s too',
    async (list) => {
      await AccountSecureStorage.storePin(PIN);
      await Accounts.importStandardAccount({ mnemonic });
      stores.wallet.set(KEY, damaged);
      if (list) stores.wallet.set('zun_account_list', list);
      else stores.wallet.delete('zun_account_list');
      await Accounts.createStandardAccount({});
      expect(await SecureKeyManager.getMnemonic(address, PIN)).toBe(mnemonic);
    },
  );

  test.each(['wallet', 'secure'] as const)(
    'in the %s store gives way to a new wallet when no key is stored, but its text stays',
    async (place) => {
      stores[place].set(KEY, damaged);
      expect(await Accounts.getCurrentWallet()).toBeNull();
      expect([...stores.wallet.values()].join()).not.toContain(mnemonic);
      await Accounts.addWatchAccount({ address });
      expect(await Accounts.getAccountCount()).toBe(1);
      expect(JSON.parse(stores.secure.get(`${KEY}_damaged`)!)).toEqual([damaged]);
    },
  );
});

test('a reset leaves no copy that could come back', async () => {
  stores.wallet.set(KEY, '{');
  await Accounts.getCurrentWallet();
  stores.secure.set(KEY, JSON.stringify(stored));
  await Accounts.clearAllWallets();
  expect(await Accounts.getCurrentWallet()).toBeNull();
  expect([...stores.wallet.keys(), ...stores.secure.keys()]).toEqual([]);
});
