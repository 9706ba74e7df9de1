/*
 * Loads the transactions of single tokens page by page into the state of their account.
 * `historyOfAsset` picks a token's entry and builds changes to it, so both actions work on one
 * list without touching those of other tokens. The first page replaces the list; later pages are
 * appended, starting from the `nextToken` of the page before.
 */
import { accountStateOf, changeAccountState } from './accountState';
import { currentNetworkReader } from './currentNetwork';
import { dedupeTransactions } from './dedupeTransactions';
import { appendRows, isContinuedBy } from './history';
import { messageOf } from './loading';
import type {
  AccountState,
  AssetHistory,
  AssetHistoryActions,
  GetWallet,
  SetWallet,
} from './types';

const pageSize = 30;

/**
 * Shared by all tokens without an entry, hence frozen. `hasMore` is false, so further pages can't
 * be requested before a first page has arrived.
 */
const notLoaded: AssetHistory = Object.freeze({
  transactions: [],
  isLoading: false,
  hasMore: false,
  isLoadingMore: false,
});

/** One token's part of an account's state. An ASA and an ARC-200 token can have the same id. */
export function historyOfAsset(assetId: number, isArc200: boolean) {
  // Asset 5 is kept under `5_asa` or `5_arc200`, so the two kinds don't overwrite each other.
  const key = `${assetId}_${isArc200 ? 'arc200' : 'asa'}`;
  const read = ({ assetHistories }: AccountState) => assetHistories[key] ?? notLoaded;
  // Copies the map and the entry instead of changing them. The entry is read from the state passed
  // in, so changes made while a request ran are kept.
  const change = (entry: AccountState, changes: Partial<AssetHistory>) => ({
    assetHistories: { ...entry.assetHistories, [key]: { ...read(entry), ...changes } },
  });
  return { read, change };
}

/** The movements of single tokens, each in a list of its own. */
export function assetHistoryActions(set: SetWallet, get: GetWallet): AssetHistoryActions {
  const ask = currentNetworkReader(set, get);

  return {
    loadAssetTransactions: async (accountId, assetId, isArc200 = false) => {
      console.log(
        `Loading asset transactions for account: ${accountId}, assetId: ${assetId}, isArc200: ${isArc200}`,
      );
      const history = historyOfAsset(assetId, isArc200);
      // A second request for the same list is dropped while the first is running.
      if (history.read(accountStateOf(get(), accountId)).isLoading) return;
      // Only the flag changes, so rows that are already listed stay visible during a reload.
      const start = (entry: AccountState) => ({
        ...history.change(entry, { isLoading: true }),
        lastError: null,
      });
      set(changeAccountState(accountId, start));
      await ask(accountId, {
        ask: (network, address) =>
          network.getAssetTransactionHistory(address, assetId, isArc200, pageSize),
        // Resets `isLoadingMore` too: a further page still under way belongs to the replaced list,
        // and its `show` may then change nothing, not even its flag.
        show: ({ transactions, nextToken, hasMore }, entry) =>
          history.change(entry, {
            transactions: dedupeTransactions(transactions),
            isLoading: false,
            isLoadingMore: false,
            nextToken,
            hasMore,
          }),
        // The rows listed before stay; only the flag and the message change.
        fail: (error, entry) => ({
          ...history.change(entry, { isLoading: false }),
          lastError: messageOf(error, 'Failed to load asset transactions'),
        }),
      });
    },

    loadMoreAssetTransactions: async (accountId, assetId, isArc200 = false) => {
      const history = historyOfAsset(assetId, isArc200);
      // This token is used both for the request and, when the page arrives, to check that the list
      // still continues from there.
      const { hasMore, isLoadingMore, nextToken } = history.read(accountStateOf(get(), accountId));
      if (!hasMore || isLoadingMore) return;
      set(changeAccountState(accountId, (entry) => history.change(entry, { isLoadingMore: true })));
      await ask(accountId, {
        ask: (network, address) =>
          network.getAssetTransactionHistory(address, assetId, isArc200, pageSize, nextToken),
        show: (page, entry) => {
          const listed = history.read(entry);
          // The list may have been reloaded since the request. Appending the page would then mix
          // two lists, so the empty change leaves everything as it is.
          if (!isContinuedBy(listed, nextToken)) return {};
          return history.change(entry, {
            transactions: appendRows(listed.transactions, page.transactions),
            isLoadingMore: false,
            nextToken: page.nextToken,
            hasMore: page.hasMore,
          });
        },
        // `hasMore` and `nextToken` are untouched, so the same page can be requested again. Unlike
        // a failed first page, this doesn't set `lastError`.
        fail: (error, entry) => {
          console.error('Failed to load more asset transactions:', error);
          return history.change(entry, { isLoadingMore: false });
        },
      });
    },
  };
}
