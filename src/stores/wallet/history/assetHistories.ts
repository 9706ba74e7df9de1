import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { accountStateOf, changeAccountState } from '@/stores/wallet/accountState';
import { addNewestPage, addOlderPage, fetchNewestPage, isNextPage } from './history';
import { addressOf } from '@/stores/wallet/walletState';
import type {
  AccountState,
  AssetHistory,
  AssetHistoryActions,
  GetWallet,
  SetWallet,
} from '@/stores/wallet/types';

const pageSize = 30;

const notLoaded: AssetHistory = Object.freeze({
  transactions: [],
  isLoading: false,
  hasMore: false,
  isLoadingMore: false,
});

/** Reads and changes the history of one token in an account's state. Token ids are only unique within a network. */
export function historyOfAsset(networkId: NetworkId, assetId: number, isArc200: boolean) {
  const key = `${networkId}/${assetId}_${isArc200 ? 'arc200' : 'asa'}`;
  const read = ({ assetHistories }: AccountState) => assetHistories[key] ?? notLoaded;
  const change = (entry: AccountState, changes: Partial<AssetHistory>) => ({
    assetHistories: { ...entry.assetHistories, [key]: { ...read(entry), ...changes } },
  });
  return { read, change };
}

/** Loads the histories of single tokens, on any network. */
export function assetHistoryActions(set: SetWallet, get: GetWallet): AssetHistoryActions {
  function open(accountId: string, assetId: number, isArc200: boolean, networkId: NetworkId) {
    const history = historyOfAsset(networkId, assetId, isArc200);
    const fetchPage = async (limit: number, nextToken?: string) => {
      const address = await addressOf(accountId, get);
      const network = NetworkService.getInstance(networkId);
      return network.getAssetTransactionHistory(address, assetId, isArc200, limit, nextToken);
    };
    return {
      fetchPage,
      read: () => history.read(accountStateOf(get(), accountId)),
      change: (changes: Partial<AssetHistory>) =>
        set(changeAccountState(accountId, (entry) => history.change(entry, changes))),
    };
  }

  return {
    loadAssetTransactions: async (
      accountId,
      assetId,
      isArc200 = false,
      networkId = get().networkId,
    ) => {
      console.log(
        `Loading asset transactions for account: ${accountId}, assetId: ${assetId}, isArc200: ${isArc200}`,
      );
      const { fetchPage, read, change } = open(accountId, assetId, isArc200, networkId);
      if (read().isLoading) return;
      change({ isLoading: true });
      try {
        const page = await fetchNewestPage(read(), pageSize, fetchPage);
        const current = read();
        const { transactions, paging } = addNewestPage({ ...current, paging: current }, page);
        change({ ...paging, transactions, isLoading: false, outcome: 'loaded' });
      } catch (error) {
        console.error('Failed to load asset transactions:', error);
        change({ isLoading: false, outcome: 'failed' });
      }
    },

    loadMoreAssetTransactions: async (
      accountId,
      assetId,
      isArc200 = false,
      networkId = get().networkId,
    ) => {
      const { fetchPage, read, change } = open(accountId, assetId, isArc200, networkId);
      const { hasMore, isLoadingMore, nextToken: requestedToken } = read();
      if (!hasMore || isLoadingMore) return;
      change({ isLoadingMore: true });
      try {
        const page = await fetchPage(pageSize, requestedToken);
        const current = read();
        if (!isNextPage(current, requestedToken)) return;
        const { transactions, paging } = addOlderPage({ ...current, paging: current }, page);
        change({ ...paging, transactions });
      } catch (error) {
        console.error('Failed to load more asset transactions:', error);
        change({ isLoadingMore: false });
      }
    },
  };
}
