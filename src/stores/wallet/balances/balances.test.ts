import {
  mockBalances,
  balanceOf,
  deferred,
  restartStores,
  createWatchWallet,
} from '~/tests/support/walletFixture';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { MultiNetworkBalanceService } from '@/services/network/balances/multiNetworkBalance';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import type {
  AccountBalance,
  AssetBalance,
  MultiNetworkBalance,
  TokenMapping,
} from '@/services/network/types';
import { useNetworkStore } from '@/stores/networkStore';
import { useWalletStore } from '@/stores/walletStore';

const wallet = () => useWalletStore.getState();
const stateOf = (id: string) => wallet().accountStates[id]!;
const merged: MultiNetworkBalance = {
  address: '',
  assets: [],
  sourceNetworks: [],
  perNetworkAmounts: {},
  perNetworkPrices: {},
  timestamp: 0,
};
const written = () => jest.advanceTimersByTimeAsync(1_000);

beforeEach(() => {
  jest.useFakeTimers({ now: 1_700_000_000_000 });
  jest.spyOn(console, 'log').mockImplementation();
  jest.spyOn(console, 'error').mockImplementation();
});
afterEach(() => {
  jest.restoreAllMocks();
  jest.useRealTimers();
});

/** Makes the health checks of a network switch fail at once. */
function failHealthChecks() {
  jest.spyOn(globalThis, 'fetch').mockRejectedValue(new Error('No network in this test'));
}

test('a balance that arrives after the network was switched is cached for its own network', async () => {
  failHealthChecks();
  const {
    accounts: [account],
    stores,
  } = await createWatchWallet(1);
  const { id, address } = account!;
  const slowZun = deferred<AccountBalance>();
  mockBalances((_, networkId) =>
    networkId === 'zun-mainnet' ? slowZun.promise : balanceOf(address, 7n),
  );

  const loading = wallet().loadAccountBalance(id);
  await useNetworkStore.getState().switchNetwork('algorand-mainnet');
  await wallet().loadAccountBalance(id);
  slowZun.resolve(balanceOf(address, 500n));
  await loading;

  expect(stateOf(id)).toMatchObject({ balance: { amount: 7n }, isBalanceLoading: false });
  await written();
  const kept = JSON.parse(stores.app.get('@zun_wallet_balance_cache_v2')!);
  expect(kept[`${id}_single_zun-mainnet`].balance.amount).toEqual({ __bigint: '500' });
  expect(kept[`${id}_single_algorand-mainnet`].balance.amount).toEqual({ __bigint: '7' });
});

test('deleting an account removes its cached balances, and those that arrive later are not cached', async () => {
  const { accounts, stores } = await createWatchWallet(2);
  const [deleted, kept] = accounts.map(({ id }) => id);
  let answered = Promise.resolve();
  mockBalances((address) => answered.then(() => balanceOf(address, 5n)));
  jest
    .spyOn(MultiNetworkBalanceService, 'getAggregatedBalance')
    .mockImplementation((address) => answered.then(() => ({ ...merged, address })));
  useWalletStore.setState({ tokenMappings: [{} as TokenMapping] });
  const loadAll = () =>
    Promise.all(
      [deleted!, kept!].flatMap((id) => [
        wallet().loadAccountBalance(id, true),
        wallet().loadMultiNetworkBalance(id, true),
      ]),
    );
  const storedIds = () =>
    ['@zun_wallet_balance_cache_v2', '@zun_wallet_multi_network_balance_cache'].flatMap((key) =>
      Object.keys(JSON.parse(stores.app.get(key)!)).map(
        (entry) => entry.match(/^account_\w+?_\w+?(?=_)/)![0],
      ),
    );
  await loadAll();
  await written();
  expect(storedIds()).toEqual([deleted, kept, deleted, kept]);

  const answer = deferred<void>();
  answered = answer.promise;
  const loading = loadAll();
  await wallet().deleteAccount(deleted!);
  answer.resolve();
  await loading;
  await written();
  expect(storedIds()).toEqual([kept, kept]);
});

test('after a switch no balance of the previous network is shown for the new one', async () => {
  failHealthChecks();
  const {
    accounts: [account],
  } = await createWatchWallet(1);
  mockBalances((address) => balanceOf(address, 5n));
  await wallet().loadAccountBalance(account!.id);
  const shown: unknown[] = [];
  const stop = useNetworkStore.subscribe(({ currentNetwork }) =>
    shown.push([currentNetwork, stateOf(account!.id).balance?.amount]),
  );

  await useNetworkStore.getState().switchNetwork('algorand-mainnet');

  stop();
  expect(shown).not.toContainEqual(['algorand-mainnet', 5n]);
  expect(shown).toContainEqual(['algorand-mainnet', undefined]);
});

test('after a restart without a connection the cached balances are shown', async () => {
  const { accounts } = await createWatchWallet(2);
  mockBalances((address) => balanceOf(address, 12345678901234567890n));
  await wallet().refreshAllBalances();
  await written();

  restartStores();
  mockBalances(() => Promise.reject(new Error('No network')));
  await wallet().initialize();
  await wallet().showLastKnownBalances();
  await wallet().refreshAllBalances();

  for (const { id } of accounts) {
    expect(stateOf(id)).toMatchObject({
      balance: { amount: 12345678901234567890n },
      balanceError: 'No network',
    });
  }
});

test('a balance is fresh for 30 seconds, and is then refreshed in the background', async () => {
  const {
    accounts: [account],
  } = await createWatchWallet(1);
  const { id, address } = account!;
  const getBalance = mockBalances(() => balanceOf(address, 1n));
  await wallet().loadAccountBalance(id);

  jest.advanceTimersByTime(30_000);
  await wallet().loadAccountBalance(id);
  expect(getBalance).toHaveBeenCalledTimes(1);

  jest.advanceTimersByTime(1);
  const reloading = wallet().loadAccountBalance(id);
  expect(stateOf(id)).toMatchObject({ isBackgroundRefreshing: true, isBalanceLoading: false });
  await reloading;
  expect(getBalance).toHaveBeenCalledTimes(2);

  const forced = wallet().loadAccountBalance(id, true);
  expect(stateOf(id)).toMatchObject({ isBackgroundRefreshing: false, isBalanceLoading: true });
  await forced;
});

test('after a restart the new merged balance arrives in one update, as each renders a long list', async () => {
  const { accounts } = await createWatchWallet(1);
  const { id, address } = accounts[0]!;
  mockBalances(() => balanceOf(address, 1n));
  const load = () => Promise.all([wallet().loadMultiNetworkBalance(id), written()]);
  await load();
  restartStores();
  await wallet().initialize();
  mockBalances(() => balanceOf(address, 2n));

  const shown = new Set<string>();
  const stop = useWalletStore.subscribe(() => {
    const { multiNetworkBalance, hasLoadedNetworks, ...state } = stateOf(id);
    const { isMultiNetworkBalanceLoading, isMultiNetworkBalanceRefreshing } = state;
    const isBusy = isMultiNetworkBalanceLoading || isMultiNetworkBalanceRefreshing;
    const amount = multiNetworkBalance!.perNetworkAmounts['zun-mainnet'];
    shown.add(`${amount} ${isBusy || !hasLoadedNetworks ? 'updating' : 'current'}`);
  });
  jest.advanceTimersByTime(60_000);
  await load();
  stop();
  expect([...shown]).toEqual(['1 updating', '2 current']);
});

test('of a thousand assets, a reload only replaces the one that changed, as each new one renders its row', async () => {
  const { accounts } = await createWatchWallet(1);
  const { id, address } = accounts[0]!;
  const load = async (changed: bigint) => {
    const assets = Array.from({ length: 1_000 }, (_, assetId): AssetBalance => ({
      assetId: assetId + 1,
      amount: assetId === 0 ? changed : 5n,
      decimals: 2,
      assetType: 'asa',
    }));
    mockBalances(() => balanceOf(address, 1n, assets));
    await Promise.all([wallet().loadMultiNetworkBalance(id, true), written()]);
    return stateOf(id).multiNetworkBalance!.assets;
  };
  const before = new Set(await load(7n));
  const replaced = (await load(8n)).filter((row) => !before.has(row));
  expect(replaced.map(({ amount }) => amount)).toEqual([8n, 8n]); // one on each network
});

/** Starts a load whose request has been sent, and whose response the test gives. */
async function startLoad(load: () => Promise<void>) {
  const sent = deferred<void>();
  const response = deferred<AccountBalance>();
  mockBalances(() => {
    sent.resolve();
    return response.promise;
  });
  const ended = load();
  await sent.promise;
  jest.advanceTimersByTime(5_000);
  return { ...response, ended };
}

test('a late response to an early request does not replace a newer balance', async () => {
  const {
    accounts: [account],
  } = await createWatchWallet(1);
  const { id, address } = account!;
  const early = await startLoad(() => wallet().loadAccountBalance(id));
  mockBalances(() => balanceOf(address, 40n));
  await wallet().loadAccountBalance(id, true);
  early.resolve(balanceOf(address, 100n));
  await early.ended;

  expect(stateOf(id).balance?.amount).toBe(40n);
});

test('a late failure of an early request is not reported for a newer balance', async () => {
  const { accounts } = await createWatchWallet(1);
  const { id, address } = accounts[0]!;
  const early = await startLoad(() => wallet().loadAccountBalance(id));
  mockBalances(() => balanceOf(address, 40n));
  await wallet().loadAccountBalance(id, true);
  early.reject(new Error('Timeout'));
  await early.ended;

  expect(stateOf(id).balanceError).toBeNull();
});

test('only the latest load ends the loading of a merged balance, and only its failure is reported', async () => {
  const { accounts } = await createWatchWallet(1);
  const { id, address } = accounts[0]!;
  const start = () => startLoad(() => wallet().loadMultiNetworkBalance(id));
  const [slow, early, latest] = [await start(), await start(), await start()];

  early.resolve(balanceOf(address, 1n));
  await Promise.all([early.ended, written()]);
  expect(stateOf(id).isMultiNetworkBalanceLoading).toBe(true);

  latest.resolve(balanceOf(address, 2n));
  await Promise.all([latest.ended, written()]);
  slow.reject(new Error('Timeout'));
  await Promise.all([slow.ended, written()]);
  expect(stateOf(id)).toMatchObject({
    isMultiNetworkBalanceLoading: false,
    multiNetworkBalanceError: null,
    multiNetworkBalance: { perNetworkAmounts: { 'zun-mainnet': 2n } },
  });
});

test('if the balance of one account fails to load, the others are still loaded', async () => {
  const { accounts } = await createWatchWallet(3);
  mockBalances((address) => {
    if (address === accounts[1]!.address) throw new Error('The node is down');
    return balanceOf(address, 1n);
  });

  await wallet().refreshAllBalances();

  expect(accounts.map(({ id }) => [stateOf(id).balance?.amount, stateOf(id).balanceError])).toEqual(
    [
      [1n, null],
      [undefined, 'The node is down'],
      [1n, null],
    ],
  );
});

test('a label that is changed while a rekeying is stored is not lost', async () => {
  const {
    accounts: [account, signer],
  } = await createWatchWallet(2);
  const { id, address } = account!;
  mockBalances(() => ({
    ...balanceOf(address, 1n),
    rekeyInfo: { isRekeyed: true, authAddress: signer!.address },
  }));

  const loading = wallet().loadAccountBalance(id);
  const renaming = wallet().updateAccountLabel(id, 'Savings');
  await Promise.all([loading, renaming]);

  const expected = { type: 'rekeyed', authAddress: signer!.address, label: 'Savings' };
  expect(wallet().wallet!.accounts[0]).toMatchObject(expected);
  expect(await MultiAccountWalletService.getAccount(id)).toMatchObject(expected);
});

test('an account that a stranger’s key controls on the other network is marked, also while that one is silent', async () => {
  await createWatchWallet(1);
  const { address } = MultiAccountWalletService.generateWallet().account;
  const { id } = await MultiAccountWalletService.addRemoteSignerAccount({
    address,
    publicKey: '',
    signerDeviceId: 'signer',
    signerDeviceName: 'Old phone',
  });
  await wallet().refresh();
  const rekeyInfo = { isRekeyed: true, authAddress: 'STRANGER' };
  mockBalances((_, networkId) => ({
    ...balanceOf(address, 5n),
    ...(networkId === 'algorand-mainnet' && { rekeyInfo }),
  }));
  await wallet().loadAccountBalance(id);
  await written();
  const control = { 'zun-mainnet': 'signs', 'algorand-mainnet': 'lost' };
  expect(stateOf(id).control).toEqual(control);

  mockBalances((_, networkId) =>
    networkId === 'zun-mainnet' ? balanceOf(address, 6n) : Promise.reject(new Error('Silent')),
  );
  await wallet().loadAccountBalance(id, true);
  await written();
  expect(stateOf(id)).toMatchObject({
    balance: { amount: 6n },
    control,
  });
});

test('an account is not marked because its key could not be looked up for a moment', async () => {
  await createWatchWallet(1);
  const { mnemonic } = MultiAccountWalletService.generateWallet();
  const { id, address } = await MultiAccountWalletService.importStandardAccount({ mnemonic });
  await wallet().refresh();
  mockBalances(() => balanceOf(address, 5n));
  jest.spyOn(AccountSecureStorage, 'hasKey').mockRejectedValue(new Error('Busy'));
  await wallet().loadAccountBalance(id);
  await written();
  expect(stateOf(id).control).toEqual({});
});
