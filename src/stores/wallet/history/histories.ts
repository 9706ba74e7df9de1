import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import type { CombinedHistoryPage } from '@/services/network/types';
import { accountStateOf, changeAccountState } from '@/stores/wallet/accountState';
import { dedupeTransactions } from './dedupeTransactions';
import { historyOfAsset, historyOn, type HistoryState } from './historyState';
import { addNewestPage, addOlderPage, fetchNewestPage, isNextPage } from './pages';
import { addressOf } from '@/stores/wallet/walletState';
import type { GetWallet, History, HistoryActions, SetWallet } from '@/stores/wallet/types';

type FetchPage = (
  network: NetworkService,
  address: string,
  limit: number,
  nextToken?: string,
) => Promise<CombinedHistoryPage>;

/** Loads the histories of accounts and of their tokens, on any network. */
export function historyActions(set: SetWallet, get: GetWallet): HistoryActions {
  const recentLoads = new Map<string, Promise<void>>();

  function open(
    accountId: string,
    networkId: NetworkId,
    history: HistoryState,
    { pageSize, fetchPage }: { pageSize: number; fetchPage: FetchPage },
  ) {
    return {
      pageSize,
      fetchPage: async (limit: number, nextToken?: string) => {
        const address = await addressOf(accountId, get);
        return fetchPage(NetworkService.getInstance(networkId), address, limit, nextToken);
      },
      read: () => history.read(accountStateOf(get(), accountId)),
      change: (changes: Partial<History>) =>
        set(changeAccountState(accountId, (entry) => history.change(entry, changes))),
    };
  }

  const openAll = (accountId: string, networkId = get().networkId) =>
    open(accountId, networkId, historyOn(networkId), {
      pageSize: 50,
      fetchPage: (network, ...page) => network.getAllTransactionHistory(...page),
    });

  const openAsset = (
    accountId: string,
    assetId: number,
    isArc200 = false,
    networkId = get().networkId,
  ) =>
    open(accountId, networkId, historyOfAsset(networkId, assetId, isArc200), {
      pageSize: 30,
      fetchPage: (network, address, ...page) =>
        network.getAssetTransactionHistory(address, assetId, isArc200, ...page),
    });

  type OpenHistory = ReturnType<typeof open>;

  async function loadNewest({ pageSize, fetchPage, read, change }: OpenHistory): Promise<void> {
    if (read().isLoading) return;
    change({ isLoading: true });
    try {
      const page = await fetchNewestPage(read(), pageSize, fetchPage);
      change({ ...addNewestPage(read(), page), isLoading: false, outcome: 'loaded' });
    } catch (error) {
      console.error('Failed to load transactions:', error);
      change({ isLoading: false, outcome: 'failed' });
    }
  }

  async function loadOlder({ pageSize, fetchPage, read, change }: OpenHistory): Promise<void> {
    const { hasMore, isLoadingMore, nextToken: requestedToken } = read();
    if (!hasMore || isLoadingMore) return;
    change({ isLoadingMore: true });
    try {
      const page = await fetchPage(pageSize, requestedToken);
      if (isNextPage(read(), requestedToken)) change(addOlderPage(read(), page));
    } catch (error) {
      console.error('Failed to load more transactions:', error);
      change({ isLoadingMore: false });
    }
  }

  async function loadRecent(accountId: string, networkId: NetworkId): Promise<void> {
    const { read, change } = openAll(accountId, networkId);
    if (read().knownUntil || read().isLoading) return;
    change({ isLoading: true });
    try {
      const address = await addressOf(accountId, get);
      const rows = await NetworkService.getInstance(networkId).getTransactionHistory(address);
      change({ transactions: dedupeTransactions(rows), isLoading: false });
    } catch (error) {
      console.error('Failed to load recent transactions:', error);
      change({ isLoading: false });
    }
  }

  return {
    loadAccountTransactions: async (accountId) => {
      console.log(`Loading transactions for account: ${accountId}`);
      const { networkId } = get();
      const key = `${accountId} ${networkId}`;
      if (!recentLoads.has(key)) {
        const load = loadRecent(accountId, networkId).finally(() => recentLoads.delete(key));
        recentLoads.set(key, load);
      }
      await recentLoads.get(key);
    },
    loadAllTransactions: async (accountId, networkId = get().networkId) => {
      console.log(`Loading all transactions for account: ${accountId}`);
      // A running load of the recent rows must not skip this one, as they don't include token transfers
      await recentLoads.get(`${accountId} ${networkId}`);
      await loadNewest(openAll(accountId, networkId));
    },
    loadMoreTransactions: (...history) => loadOlder(openAll(...history)),
    loadAssetTransactions: (accountId, assetId, isArc200 = false, networkId) => {
      console.log(
        `Loading asset transactions for account: ${accountId}, assetId: ${assetId}, isArc200: ${isArc200}`,
      );
      return loadNewest(openAsset(accountId, assetId, isArc200, networkId));
    },
    loadMoreAssetTransactions: (...history) => loadOlder(openAsset(...history)),
  };
}
