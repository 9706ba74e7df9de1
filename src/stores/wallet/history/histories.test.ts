import { deferred, createWatchWallet } from '~/tests/support/walletFixture';
import { NetworkService } from '@/services/network/NetworkService';
import type { NetworkId } from '@/services/network/networks';
import type { CombinedHistoryPage, TransactionRecord } from '@/services/network/types';
import { useWalletStore } from '@/stores/walletStore';
import { historyOfAsset, historyOn } from './historyState';
import { dedupeTransactions } from './dedupeTransactions';

const wallet = () => useWalletStore.getState();
const network = NetworkService.prototype;

/** The time spans of a page that is the only one. */
const spans = [{ since: 0, until: 1 }];

function row(id: string, changes: Partial<TransactionRecord> = {}): TransactionRecord {
  return {
    id,
    from: 'A',
    to: 'B',
    amount: 1n,
    fee: 0n,
    timestamp: 1,
    type: 'payment',
    confirmedRound: 1,
    ...changes,
  };
}

async function singleAccount() {
  const { accounts } = await createWatchWallet(1);
  const { id } = accounts[0]!;
  const state = () => wallet().accountStates[id]!;
  const history = (networkId: NetworkId = 'zun-mainnet') => historyOn(networkId).read(state());
  const ids = (networkId?: NetworkId) => history(networkId).transactions.map((listed) => listed.id);
  return { id, state, history, ids };
}

beforeEach(() => {
  jest.spyOn(console, 'log').mockImplementation();
  jest.spyOn(console, 'error').mockImplementation();
});
afterEach(() => jest.restoreAllMocks());

test('duplicates are found by id, or by content if there is no id', () => {
  const nameless = row('', { assetId: 0 });
  const rows = [row('x'), row('x', { amount: 2n }), nameless, { ...nameless }, row('')];
  expect(dedupeTransactions(rows)).toEqual([rows[0], rows[2], rows[4]]);
});

test("the history of a token and the account's history don't mix, in whatever order they arrive", async () => {
  const { id, state, ids } = await singleAccount();
  const all = deferred<CombinedHistoryPage>();
  jest.spyOn(network, 'getAllTransactionHistory').mockReturnValue(all.promise);
  jest
    .spyOn(network, 'getAssetTransactionHistory')
    .mockImplementation(async (_, assetId, isArc200) => ({
      transactions: [row(`${assetId} ${isArc200}`)],
      spans,
      hasMore: false,
    }));

  const loading = wallet().loadAllTransactions(id);
  await wallet().loadAssetTransactions(id, 5);
  await wallet().loadAssetTransactions(id, 5, true);
  all.resolve({ transactions: [row('payment')], spans });
  await loading;

  expect(ids()).toEqual(['payment']);
  const listed = (isArc200: boolean) =>
    historyOfAsset('zun-mainnet', 5, isArc200).read(state()).transactions;
  expect(listed(false).map((transaction) => transaction.id)).toEqual(['5 false']);
  expect(listed(true).map((transaction) => transaction.id)).toEqual(['5 true']);
});

test('each history belongs to its network, whichever is current', async () => {
  const { id, state, ids } = await singleAccount();
  for (const method of ['getAllTransactionHistory', 'getAssetTransactionHistory'] as const) {
    jest.spyOn(network, method).mockImplementation(async function (this: NetworkService) {
      return { transactions: [row(this.getCurrentNetworkId())], hasMore: false, spans };
    });
  }
  const recent = deferred<TransactionRecord[]>();
  jest.spyOn(network, 'getTransactionHistory').mockReturnValue(recent.promise);
  const listed = (networkId: NetworkId) => [
    ids(networkId),
    historyOfAsset(networkId, 0, false)
      .read(state())
      .transactions.map((transaction) => transaction.id),
  ];

  const loads = [wallet().loadAccountTransactions(id), wallet().loadAssetTransactions(id, 0)];
  wallet().showNetwork('algorand-mainnet');
  recent.resolve([row('zun payment')]);
  await Promise.all(loads);
  expect(listed('algorand-mainnet')).toEqual([[], []]);
  expect(listed('zun-mainnet')).toEqual([['zun payment'], ['zun-mainnet']]);

  await Promise.all([wallet().loadAllTransactions(id), wallet().loadAssetTransactions(id, 0)]);
  await wallet().loadAllTransactions(id, 'zun-mainnet');
  for (const networkId of ['zun-mainnet', 'algorand-mainnet'] as const)
    expect(listed(networkId)).toEqual([[networkId], [networkId]]);
});

test("the recent rows of the home screen don't replace the complete history", async () => {
  const { id, ids } = await singleAccount();
  const recent = deferred<TransactionRecord[]>();
  jest.spyOn(network, 'getTransactionHistory').mockReturnValue(recent.promise);
  jest
    .spyOn(network, 'getAllTransactionHistory')
    .mockResolvedValue({ transactions: [row('token transfer'), row('payment')], spans });

  const loads = [wallet().loadAccountTransactions(id), wallet().loadAllTransactions(id)];
  recent.resolve([row('payment')]);
  await Promise.all(loads);

  expect(ids()).toEqual(['token transfer', 'payment']);
  await wallet().loadAccountTransactions(id);
  expect(ids()).toEqual(['token transfer', 'payment']);
});

test('the complete history loads although the home screen has asked for the recent rows twice', async () => {
  const { id, ids } = await singleAccount();
  const recent = deferred<TransactionRecord[]>();
  jest.spyOn(network, 'getTransactionHistory').mockReturnValue(recent.promise);
  jest
    .spyOn(network, 'getAllTransactionHistory')
    .mockResolvedValue({ transactions: [row('payment'), row('token')], spans });

  const loads = [wallet().loadAccountTransactions(id), wallet().loadAccountTransactions(id)];
  loads.push(wallet().loadAllTransactions(id));
  recent.resolve([row('payment')]);
  await Promise.all(loads);
  expect(ids()).toEqual(['payment', 'token']);
});

test('further pages add their new rows, until there is no next page', async () => {
  const { id, ids, history } = await singleAccount();
  const getHistory = jest
    .spyOn(network, 'getAllTransactionHistory')
    .mockResolvedValueOnce({
      transactions: [row('a', { timestamp: 9 }), row('old token transfer', { timestamp: 0 })],
      nextToken: 'next',
      spans,
    })
    .mockRejectedValueOnce(new Error('No network'))
    .mockResolvedValueOnce({ transactions: [row('a'), row('c')], spans });

  await wallet().loadAllTransactions(id);
  await wallet().loadMoreTransactions(id);
  expect(history()).toMatchObject({ outcome: 'loaded', isLoadingMore: false });
  await wallet().loadMoreTransactions(id);
  await wallet().loadMoreTransactions(id);

  expect(ids()).toEqual(['a', 'c', 'old token transfer']);
  expect(getHistory.mock.calls.map(([, , token]) => token)).toEqual([undefined, 'next', 'next']);
});

test('reloading the first page keeps the older pages, unless rows between them would be missing', async () => {
  const { id, ids, history } = await singleAccount();
  const getHistory = jest.spyOn(network, 'getAllTransactionHistory');
  const mockPage = (own: number[], tokens: number[], nextToken?: string) => {
    const payments = own.map((timestamp) => row(`payment ${timestamp}`, { timestamp }));
    const transfers = tokens.map((timestamp) => row(`token ${timestamp}`, { timestamp }));
    const spans = [own, tokens].map((times) => ({
      since: nextToken && times.length > 1 ? times.at(-1)! : 0,
      until: times[0] ?? 0,
    }));
    const transactions = [...payments, ...transfers];
    getHistory.mockResolvedValueOnce({ transactions, spans, nextToken });
  };
  mockPage([50, 40], [9], 'older');
  await wallet().loadAllTransactions(id);
  mockPage([30, 20], []);
  await wallet().loadMoreTransactions(id);

  const [newest] = history().transactions;
  mockPage([60, 50, 40], [9], 'older');
  await wallet().loadAllTransactions(id);
  expect(history().transactions[1]).toBe(newest);
  const older = ['payment 50', 'payment 40', 'payment 30', 'payment 20', 'token 9'];
  expect(ids()).toEqual(['payment 60', ...older]);
  expect(history()).toMatchObject({ hasMore: false });

  // After a failed reload, the recent rows of the home screen still don't replace the history
  getHistory.mockRejectedValueOnce(new Error('No network'));
  await wallet().loadAllTransactions(id);
  jest.spyOn(network, 'getTransactionHistory').mockResolvedValue([row('payment 60')]);
  await wallet().loadAccountTransactions(id);
  expect(ids()).toHaveLength(6);

  // The token transfers overlap with the listed rows, but the payments have a gap
  getHistory.mockClear();
  mockPage([90, 85], [9], 'few');
  mockPage([90, 80], [9], 'between');
  await wallet().loadAllTransactions(id);
  expect(getHistory.mock.calls.map(([, limit]) => limit)).toEqual([10, 50]);
  expect(ids()).toEqual(['payment 90', 'payment 80', 'token 9']);
  expect(history()).toMatchObject({ hasMore: true, nextToken: 'between' });
});

test("a whole page of a stranger's payments in one block doesn't close the older pages at each reload", async () => {
  const { id, ids } = await singleAccount();
  const getHistory = jest.spyOn(network, 'getAllTransactionHistory');
  const newest = {
    transactions: [row('spam 2', { timestamp: 50 }), row('spam 1', { timestamp: 50 })],
    spans: [{ since: 50, until: 50 }],
    nextToken: 'older',
  };
  getHistory.mockImplementation(async (_address, _limit, token) =>
    token ? { transactions: [row('own')], spans } : newest,
  );
  await wallet().loadAllTransactions(id);
  await wallet().loadMoreTransactions(id);
  await wallet().loadAllTransactions(id);
  expect(ids()).toEqual(['spam 2', 'spam 1', 'own']);
});

test('a history that failed to load is not reported as empty', async () => {
  const { id, state, history } = await singleAccount();
  const failure = new Error('No network');
  jest.spyOn(network, 'getAllTransactionHistory').mockRejectedValueOnce(failure);
  jest.spyOn(network, 'getAssetTransactionHistory').mockRejectedValueOnce(failure);
  const outcomes = () => [
    history().outcome,
    historyOfAsset('zun-mainnet', 0, false).read(state()).outcome,
  ];

  expect(outcomes()).toEqual([undefined, undefined]);
  await wallet().loadAllTransactions(id);
  await wallet().loadAssetTransactions(id, 0);
  expect(outcomes()).toEqual(['failed', 'failed']);
});

test('if the recent rows fail to load, the known ones are kept', async () => {
  const { id, ids, history } = await singleAccount();
  jest
    .spyOn(network, 'getTransactionHistory')
    .mockResolvedValueOnce([row('a')])
    .mockRejectedValueOnce(new Error('Failed to fetch transactions: no network'));

  await wallet().loadAccountTransactions(id);
  await wallet().loadAccountTransactions(id);

  expect(ids()).toEqual(['a']);
  expect(history().isLoading).toBe(false);
});
