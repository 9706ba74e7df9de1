import type { CombinedHistoryPage, TransactionRecord } from '@/services/network/types';
import { accountStateOf, changeAccountState } from '@/stores/wallet/accountState';
import { currentNetworkFetcher } from '@/stores/wallet/currentNetwork';
import { dedupeTransactions } from './dedupeTransactions';
import { errorMessage } from '@/utils/errors/errorMessage';
import type {
  AccountState,
  GetWallet,
  HistoryActions,
  HistoryPaging,
  SetWallet,
} from '@/stores/wallet/types';

const pageSize = 50;

/** Merges the rows, as a page can contain token transfers that are older than rows of the next page. */
function appendRows(listed: TransactionRecord[], page: TransactionRecord[]) {
  const newestFirst = (a: TransactionRecord, b: TransactionRecord) => b.timestamp - a.timestamp;
  return dedupeTransactions([...listed, ...page]).sort(newestFirst);
}

interface HistoryList {
  transactions: TransactionRecord[];
  paging?: HistoryPaging;
}

/** Rows that are requested first if the newest are already known: open histories are reloaded regularly. */
const REFRESH_SIZE = 10;

/** False if one of the servers can have rows between those of the page and the known ones. */
const isConnected = (paging: HistoryPaging | undefined, { spans }: CombinedHistoryPage) =>
  spans.every(({ since }, list) => since === 0 || since < (paging?.knownUntil?.[list] ?? 0));

/** Requests the newest rows: only a few, unless there are more new ones. */
export async function fetchNewestPage<Page extends CombinedHistoryPage>(
  paging: HistoryPaging | undefined,
  pageSize: number,
  fetchPage: (limit: number) => Promise<Page>,
): Promise<Page> {
  if (paging?.knownUntil) {
    const page = await fetchPage(REFRESH_SIZE);
    if (isConnected(paging, page)) return page;
  }
  return fetchPage(pageSize);
}

/**
 * Adds the newest page, so that the user can stay at older rows. If one of the servers has more new rows than fit on the
 * page, there would be a gap, and the page replaces the list instead.
 */
export function addNewestPage(
  { transactions, paging }: HistoryList,
  page: CombinedHistoryPage,
): HistoryList {
  const newPaging = pagingAfter(page);
  if (!paging?.knownUntil || !isConnected(paging, page))
    return { transactions: dedupeTransactions(page.transactions), paging: newPaging };
  return {
    // Known rows first: they stay the same objects, and don't render again
    transactions: appendRows(transactions, page.transactions),
    paging: { ...paging, knownUntil: newPaging.knownUntil },
  };
}

/** Adds the next page of older rows. */
export function addOlderPage(
  { transactions, paging }: HistoryList,
  page: CombinedHistoryPage,
): HistoryList {
  const newPaging = pagingAfter(page);
  return {
    transactions: appendRows(transactions, page.transactions),
    paging: { ...newPaging, knownUntil: paging?.knownUntil ?? newPaging.knownUntil },
  };
}

/** False if a new first page has replaced the list since the next page was requested. */
export function isNextPage(paging: HistoryPaging | undefined, requestedToken?: string): boolean {
  return !!paging?.isLoadingMore && paging.nextToken === requestedToken;
}

function pagingAfter({ nextToken, spans }: CombinedHistoryPage): HistoryPaging {
  return {
    nextToken,
    completeSince: Math.max(...spans.map(({ since }) => since)),
    knownUntil: spans.map(({ until }) => until),
    hasMore: !!nextToken,
    isLoadingMore: false,
  };
}

const historyOf = (entry: AccountState): HistoryList => ({
  transactions: entry.recentTransactions,
  paging: entry.transactionsPagination,
});
const toState = ({ transactions, paging }: HistoryList) => ({
  recentTransactions: transactions,
  transactionsPagination: paging,
});

/** Loads the history of accounts on the current network. */
export function historyActions(set: SetWallet, get: GetWallet): HistoryActions {
  const read = currentNetworkFetcher(set, get);
  const recentLoads = new Map<string, Promise<unknown>>();

  function isLoading(accountId: string): boolean {
    if (!accountStateOf(get(), accountId).isTransactionsLoading) return false;
    console.log(`Transactions already loading for account: ${accountId}, skipping`);
    return true;
  }

  const start = (accountId: string) =>
    set(changeAccountState(accountId, { isTransactionsLoading: true, transactionsError: null }));

  const onFailure = (fallbackMessage: string) => (error: unknown) => ({
    isTransactionsLoading: false,
    transactionsError: errorMessage(error, fallbackMessage),
  });

  return {
    loadAccountTransactions: async (accountId) => {
      console.log(`Loading transactions for account: ${accountId}`);
      const isComplete = !!accountStateOf(get(), accountId).transactionsPagination?.knownUntil;
      if (isComplete || isLoading(accountId)) return;
      start(accountId);
      const load = read(accountId, {
        fetch: (network, address) => network.getTransactionHistory(address),
        onSuccess: (rows) => ({
          recentTransactions: dedupeTransactions(rows),
          isTransactionsLoading: false,
        }),
        onFailure: onFailure('Failed to load transactions'),
      });
      recentLoads.set(accountId, load);
      await load;
    },

    loadAllTransactions: async (accountId) => {
      console.log(`Loading all transactions for account: ${accountId}`);
      // A running load of the recent rows must not skip this one, as they don't include token transfers
      await recentLoads.get(accountId);
      if (isLoading(accountId)) return;
      start(accountId);
      await read(accountId, {
        fetch: (network, address) =>
          fetchNewestPage(
            accountStateOf(get(), accountId).transactionsPagination,
            pageSize,
            (limit) => network.getAllTransactionHistory(address, limit),
          ),
        onSuccess: (page, entry) => ({
          ...toState(addNewestPage(historyOf(entry), page)),
          isTransactionsLoading: false,
          historyOutcome: 'loaded',
        }),
        onFailure: (error) => ({
          ...onFailure('Failed to load all transactions')(error),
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
        fetch: (network, address) => network.getAllTransactionHistory(address, pageSize, nextToken),
        onSuccess: (page, entry) =>
          isNextPage(entry.transactionsPagination, nextToken)
            ? toState(addOlderPage(historyOf(entry), page))
            : {},
        onFailure: (error, { transactionsPagination }) => {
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
