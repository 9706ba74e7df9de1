/*
 * Drives the wallet store through its own actions, on wallets made by the fixture, and checks the
 * state that results. The first group starts from damaged, old or unreadable stored data, the
 * second adds, imports, deletes and activates accounts, and the third edits labels and settings.
 * Failures are caused by spies on the wallet service or by changing the fixture's stores, so the
 * tests can tell what was merely shown from what was stored.
 */
import {
  mockBalances,
  balanceOf,
  deferred,
  restartStores,
  createWatchWallet,
} from '~/tests/support/walletFixture';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { useWalletStore } from '@/stores/walletStore';
import { connectAccountNotifications } from './accountNotifications';

/**
 * Reads the state anew at each call; a snapshot kept in a variable would not show later changes.
 */
const wallet = () => useWalletStore.getState();
const labels = () => wallet().wallet!.accounts.map(({ label }) => label);
/**
 * Generated rather than written out, so that the address is valid and not yet in the wallet.
 */
const newAddress = () => MultiAccountWalletService.generateWallet().account.address;

beforeEach(() => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockImplementation();
});
// Also ends the spies that reject on every call, which would otherwise make later tests fail.
afterEach(() => jest.restoreAllMocks());

describe('start', () => {
  // `ID` is a placeholder, because the account's id is not known until the test has created the
  // wallet.
  test.each([
    ['no JSON', '{"x":'],
    ['another kind of value', '[1, null]'],
    ['entries without content', '{"ID_multi": null, "ID_single_zun-mainnet": {"balance": 5}}'],
    ['rows that are no assets', '{"ID_multi": {"balance": {"assets": [null, {"amount": "x"}]}}}'],
    [
      'a number that is none',
      '{"ID_multi": {"balance": {"assets": [], "perNetworkAmounts": {"zun-mainnet": {"__bigint": "1x"}}}}}',
    ],
  ])('cached balances that are %s do not prevent it', async (_, text) => {
    const {
      accounts: [account],
      stores,
    } = await createWatchWallet(1);
    // Both caches get the same text, so neither kind of balance may stop the start.
    for (const key of ['@zun_wallet_balance_cache_v2', '@zun_wallet_multi_network_balance_cache']) {
      stores.app.set(key, text.replaceAll('ID', account!.id));
    }
    mockBalances((address) => balanceOf(address, 3n));
    restartStores();

    await wallet().initialize();
    await wallet().refreshAllBalances();

    expect(wallet()).toMatchObject({ isInitialized: true, isLoading: false, lastError: null });
    // The balance must come from the refresh: a damaged cache may not block later loading either.
    expect(wallet().accountStates[account!.id]!.balance?.amount).toBe(3n);
  });

  test('a cached balance of an earlier version is shown without its damaged assets, and counts as stale', async () => {
    const {
      accounts: [account],
      stores,
    } = await createWatchWallet(1);
    // The amount is a plain number and there is no asset type. The loaded asset is expected to
    // have 12n and 'asa' instead.
    const row = { assetId: 7, amount: 12, decimals: 2, symbol: 'T' };
    const source = { networkId: 'zun-mainnet', balance: row };
    const balance = {
      address: account!.address,
      assets: [
        { ...row, sourceBalances: [source, { networkId: 'gone', balance: row }] },
        { assetId: 8 },
      ],
      sourceNetworks: ['zun-mainnet'],
      perNetworkAmounts: { 'zun-mainnet': { __bigint: '9' } },
    };
    // The time lies 1e9 ms ahead. Taken as it is, it would make the old balance look fresh for
    // days, so 0 is expected below.
    const entry = { balance, lastUpdated: Date.now() + 1e9 };
    stores.app.set(
      '@zun_wallet_multi_network_balance_cache',
      JSON.stringify({ [`${account!.id}_multi`]: entry }),
    );

    await wallet().initialize();

    const state = wallet().accountStates[account!.id]!;
    expect(state.multiNetworkBalanceLastUpdated).toBe(0);
    // `toMatchObject` compares the lengths of arrays, so the single source also proves that the
    // one for the network 'gone' was dropped. The asset that has nothing but an id must be missing
    // too.
    expect(state.multiNetworkBalance).toMatchObject({
      perNetworkAmounts: { 'zun-mainnet': 9n },
      assets: [
        {
          assetId: 7,
          amount: 12n,
          assetType: 'asa',
          sourceBalances: [{ balance: { amount: 12n } }],
        },
      ],
    });
    expect(state.multiNetworkBalance!.assets).toHaveLength(1);
  });

  test('reading the wallet again keeps the balances that were loaded since the start', async () => {
    const { accounts } = await createWatchWallet(1);
    const { id } = accounts[0]!;
    mockBalances((address) => balanceOf(address, 3n));
    const load = () => wallet().loadMultiNetworkBalance(id);
    await load();
    // Reads the wallet between two loads. Since the second load sends no requests, the 3n below
    // can only be there if this step has kept it.
    await wallet().refresh();
    await load(); // too soon after the last load to send requests
    expect(wallet().accountStates[id]).toMatchObject({
      hasLoadedNetworks: true,
      isMultiNetworkBalanceRefreshing: false,
      balance: { amount: 3n },
    });
  });

  test('an unreadable wallet is an error, not an empty wallet', async () => {
    const { stores } = await createWatchWallet(1);
    stores.makeUnreadable(() => true);

    await wallet().refresh();

    // The account in memory stays, so a failed read does not look to the user like a lost wallet.
    expect(wallet().wallet!.accounts).toHaveLength(1);
    expect(wallet().lastError).toMatch('Could not read the wallet');
  });
});

describe('accounts', () => {
  test('adding and deleting an account change the list and the subscriptions, and nothing else', async () => {
    const calls: unknown[] = [];
    // The four functions write to one list, so the order between them is checked as well as their
    // arguments.
    const record =
      (name: string) =>
      (...args: unknown[]) =>
        void calls.push([name, ...args]);
    connectAccountNotifications({
      getDeviceId: () => 'device',
      // Resolves to false, which must not keep the address from the realtime channel or make
      // adding the account fail.
      subscribeAccount: async (...args) => (record('subscribe')(...args), false),
      unsubscribeAccount: async (...args) => (record('unsubscribe')(...args), true),
      addAddress: record('addAddress'),
      removeAddress: record('removeAddress'),
    });
    const {
      accounts: [first],
    } = await createWatchWallet(1);
    const stateBefore = wallet().accountStates[first!.id];
    const recordBefore = wallet().wallet!.accounts[0];
    const address = newAddress();

    const added = await wallet().addWatchAccount({ address, label: 'Friend' });
    expect(labels()).toEqual(['Account 1', 'Friend']);
    await wallet().deleteAccount(added.id);

    expect(labels()).toEqual(['Account 1']);
    expect(wallet().accountStates).toEqual({ [first!.id]: stateBefore });
    // `toBe` asks for the same object, not just an equal one: accounts that were not touched keep
    // their identity, so components that select them need not render again.
    expect(wallet().accountStates[first!.id]).toBe(stateBefore);
    expect(wallet().wallet!.accounts[0]).toBe(recordBefore);
    expect(calls).toEqual([
      ['subscribe', address, { messages: false }],
      ['addAddress', address],
      ['unsubscribe', address],
      ['removeAddress', address],
    ]);
  });

  test('importing the key of an account that has lost it keeps the balance', async () => {
    const { stores } = await createWatchWallet(0);
    const { mnemonic } = MultiAccountWalletService.generateWallet();
    mockBalances((address) => balanceOf(address, 3n));
    const { id } = await wallet().importAccount({ mnemonic });
    await wallet().refreshAllBalances();
    // The secret is gone, but the account is still in the wallet. The second import must therefore
    // accept an address that it already knows.
    stores.secure.clear(); // as on a phone that was restored from a system backup

    await wallet().importAccount({ mnemonic });
    // Looks under the id from the first import, so the account must also have kept its id.
    expect(wallet().accountStates[id]!.balance?.amount).toBe(3n);
  });

  test('a failure rejects and sets `lastError`', async () => {
    const {
      accounts: [account],
    } = await createWatchWallet(1);
    await expect(wallet().addWatchAccount({ address: account!.address })).rejects.toThrow(
      'Account already exists in wallet',
    );
    expect(wallet()).toMatchObject({
      lastError: 'Account already exists in wallet',
      isLoading: false,
    });
  });

  test('the active account only changes if that can be stored', async () => {
    const {
      accounts: [first, second],
    } = await createWatchWallet(2);
    const store = jest.spyOn(MultiAccountWalletService, 'setActiveAccount');
    // Rejects one call; the second attempt below reaches the real method.
    store.mockRejectedValueOnce(new Error('Disk full'));
    await expect(wallet().setActiveAccount(second!.id)).rejects.toThrow('Disk full');
    expect(wallet().wallet!.activeAccountId).toBe(first!.id);

    const read = jest.spyOn(MultiAccountWalletService, 'getCurrentWallet');
    // By the time the wallet is read, the choice has been stored. A failed read must not turn that
    // into a failed switch.
    read.mockRejectedValueOnce(new Error('Busy'));
    await wallet().setActiveAccount(second!.id);
    expect(wallet().wallet!.activeAccountId).toBe(second!.id);
  });
});

describe('edits', () => {
  test('a label is shown at once; a failure restores the label and nothing else', async () => {
    const {
      accounts: [first, second],
    } = await createWatchWallet(2);
    // Keeps the first rename unfinished until the test rejects it, which leaves time for an edit
    // of the other account.
    const store = deferred<never>();
    jest.spyOn(MultiAccountWalletService, 'updateAccountLabel').mockReturnValueOnce(store.promise);

    // Not awaited: the next line must see the trimmed label while storing is still under way.
    const renaming = wallet().updateAccountLabel(first!.id, '  Savings ');
    expect(labels()).toEqual(['Savings', 'Account 2']);
    await wallet().updateAccountLabel(second!.id, 'Holiday');
    store.reject(new Error('Disk full'));

    await expect(renaming).rejects.toThrow('Disk full');
    // The first label goes back to 'Account 1'. Putting back the whole wallet as it was before the
    // rename would have lost 'Holiday'.
    expect(labels()).toEqual(['Account 1', 'Holiday']);
  });

  test('a blank label is removed', async () => {
    const {
      accounts: [account],
    } = await createWatchWallet(1);
    await wallet().updateAccountLabel(account!.id, '   ');
    expect(labels()).toEqual([undefined]);
  });

  test('wallet settings survive a switch of accounts and a restart', async () => {
    const { accounts } = await createWatchWallet(2);
    await wallet().updateWalletSettings({ numberLocale: 'de-DE' });
    await wallet().setActiveAccount(accounts[1]!.id);
    expect(wallet().wallet!.settings.numberLocale).toBe('de-DE');

    // After this the setting can only come from storage, not from memory.
    restartStores();
    await wallet().initialize();
    expect(wallet().wallet!.settings.numberLocale).toBe('de-DE');

    jest
      .spyOn(MultiAccountWalletService, 'updateSettings')
      .mockRejectedValue(new Error('Disk full'));
    await expect(wallet().updateWalletSettings({ numberLocale: 'en-US' })).rejects.toThrow();
    // 'en-US' was shown at first; after the failure the stored wallet was read back, which still
    // has 'de-DE'.
    expect(wallet().wallet!.settings.numberLocale).toBe('de-DE');
  });
});
