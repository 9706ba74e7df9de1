import type { CombinedHistoryPage, TransactionRecord } from '@/services/network/types';
import { accountStateOf, changeAccountState } from '@/stores/wallet/accountState';
import { currentNetworkReader } from '@/stores/wallet/currentNetwork';
import { dedupeTransactions } from './dedupeTransactions';
import { messageOf } from '@/stores/wallet/loading';
import type { GetWallet, HistoryActions, HistoryPaging, SetWallet } from '@/stores/wallet/types';

const pageSize = 50;

/** The rows of a further page among those already listed: token transfers come ahead of their time. */
export function appendRows(listed: TransactionRecord[], page: TransactionRecord[]) {
  const newestFirst = (a: TransactionRecord, b: TransactionRecord) => b.timestamp - a.timestamp;
  return dedupeTransactions([...listed, ...page]).sort(newestFirst);
}

/**
 * The newest page on top of what is listed, so that whoever has read far down stays there. Where the two don't meet,
 * there is more between them than one page: then the list starts anew.
 */
export function renewed<Paging>(
  listed: { transactions: TransactionRecord[]; paging?: Paging },
  page: { transactions: TransactionRecord[]; paging: Paging },
): { transactions: TransactionRecord[]; paging: Paging } {
  const newest = new Set(page.transactions.map(({ id }) => id));
  if (!listed.paging || !listed.transactions.some(({ id }) => id && newest.has(id)))
    return { ...page, transactions: dedupeTransactions(page.transactions) };
  return {
    transactions: appendRows(page.transactions, listed.transactions),
    paging: listed.paging,
  };
}

/** A first page that arrived meanwhile starts the list anew; an older next page is then no part of it. */
export function isContinuedBy(paging: HistoryPaging | undefined, askedToken?: string): boolean {
  return !!paging?.isLoadingMore && paging.nextToken === askedToken;
}

function pagingAfter({ nextToken, completeSince }: CombinedHistoryPage): HistoryPaging {
  return { nextToken, completeSince, hasMore: !!nextToken, isLoadingMore: false };
}

/** What an account did on the current network. */
export function historyActions(set: SetWallet, get: GetWallet): HistoryActions {
  const read = currentNetworkReader(set, get);
  const recentLoads = new Map<string, Promise<unknown>>();

  function isLoading(accountId: string): boolean {
    if (!accountStateOf(get(), accountId).isTransactionsLoading) return false;
    console.log(`Transactions already loading for account: ${accountId}, skipping`);
    return true;
  }

  const start = (accountId: string) =>
    set(changeAccountState(accountId, { isTransactionsLoading: true, transactionsError: null }));

  const failed = (otherwise: string) => (error: unknown) => ({
    isTransactionsLoading: false,
    transactionsError: messageOf(error, otherwise),
  });

  return {
    loadAccountTransactions: async (accountId) => {
      console.log(`Loading transactions for account: ${accountId}`);
      if (isLoading(accountId)) return;
      start(accountId);
      const load = read(accountId, {
        ask: (network, address) => network.getTransactionHistory(address),
        show: (rows, { historyOutcome }) => ({
          ...(historyOutcome !== 'loaded' && { recentTransactions: dedupeTransactions(rows) }),
          isTransactionsLoading: false,
        }),
        fail: failed('Failed to load transactions'),
      });
      recentLoads.set(accountId, load);
      await load;
    },

    loadAllTransactions: async (accountId) => {
      console.log(`Loading all transactions for account: ${accountId}`);
      // The recent rows lack the token transfers, so they are no reason to skip this
      await recentLoads.get(accountId);
      if (isLoading(accountId)) return;
      start(accountId);
      await read(accountId, {
        ask: (network, address) => network.getAllTransactionHistory(address, pageSize),
        show: (page, { recentTransactions, transactionsPagination, historyOutcome }) => {
          // Home's recent rows have no pages
          const isWhole = historyOutcome === 'loaded' || transactionsPagination?.nextToken;
          const paging = isWhole ? transactionsPagination : undefined;
          const list = renewed(
            { transactions: recentTransactions, paging },
            { transactions: page.transactions, paging: pagingAfter(page) },
          );
          return {
            recentTransactions: list.transactions,
            isTransactionsLoading: false,
            transactionsPagination: list.paging,
            historyOutcome: 'loaded',
          };
        },
        fail: (error) => ({
          ...failed('Failed to load all transactions')(error),
          historyOutcome: 'failed',
        }),
      });
    },

    loadMoreTransactions: async (accountId) => {
      const { transactionsPagination: paging } = accountStateOf(get(), accountId);
      if (!paging?.hasMore || paging.isLoadingMore) return;
      const { nextToken } = paging;
      const loading = { ...paging, isLoadingMore: true };
      set(changeAccountState(accountId, { transactionsPagination: loading }));
      await read(accountId, {
        ask: (network, address) => network.getAllTransactionHistory(address, pageSize, nextToken),
        show: (page, { recentTransactions, transactionsPagination }) =>
          isContinuedBy(transactionsPagination, nextToken)
            ? {
                recentTransactions: appendRows(recentTransactions, page.transactions),
                transactionsPagination: pagingAfter(page),
              }
            : {},
        fail: (error, { transactionsPagination }) => {
          console.error('Failed to load more transactions:', error);
          return {
            transactionsPagination: {
              hasMore: true,
              ...transactionsPagination,
              isLoadingMore: false,
            },
          };
        },
      });
    },
  };
}
