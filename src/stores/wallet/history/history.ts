import type { CombinedHistoryPage, TransactionRecord } from '@/services/network/types';
import { accountStateOf, changeAccountState } from '@/stores/wallet/accountState';
import { currentNetworkReader } from '@/stores/wallet/currentNetwork';
import { dedupeTransactions } from './dedupeTransactions';
import { messageOf } from '@/stores/wallet/loading';
import type {
  AccountState,
  GetWallet,
  HistoryActions,
  HistoryPaging,
  SetWallet,
} from '@/stores/wallet/types';

const pageSize = 50;

/** The rows of a further page among those already listed: token transfers come ahead of their time. */
function appendRows(listed: TransactionRecord[], page: TransactionRecord[]) {
  const newestFirst = (a: TransactionRecord, b: TransactionRecord) => b.timestamp - a.timestamp;
  return dedupeTransactions([...listed, ...page]).sort(newestFirst);
}

interface Listed {
  transactions: TransactionRecord[];
  paging?: HistoryPaging;
}

/**
 * The newest page on top of what is listed, so that whoever has read far down stays there. Where one of the servers'
 * lists has more new rows than the page holds, some would be missing in between: then the list starts anew.
 */
export function renew({ transactions, paging }: Listed, page: CombinedHistoryPage): Listed {
  const newPaging = pagingAfter(page);
  const isNext = page.spans.every(
    ({ since }, list) => since === 0 || since < (paging?.knownUntil?.[list] ?? 0),
  );
  if (!paging?.knownUntil || !isNext)
    return { transactions: dedupeTransactions(page.transactions), paging: newPaging };
  return {
    transactions: appendRows(page.transactions, transactions),
    paging: { ...paging, knownUntil: newPaging.knownUntil },
  };
}

/** A further page below what is listed. */
export function extend({ transactions, paging }: Listed, page: CombinedHistoryPage): Listed {
  const newPaging = pagingAfter(page);
  return {
    transactions: appendRows(transactions, page.transactions),
    paging: { ...newPaging, knownUntil: paging?.knownUntil ?? newPaging.knownUntil },
  };
}

/** A first page that arrived meanwhile starts the list anew; an older next page is then no part of it. */
export function isContinuedBy(paging: HistoryPaging | undefined, askedToken?: string): boolean {
  return !!paging?.isLoadingMore && paging.nextToken === askedToken;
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

const listedIn = (entry: AccountState): Listed => ({
  transactions: entry.recentTransactions,
  paging: entry.transactionsPagination,
});
const fieldsOf = ({ transactions, paging }: Listed) => ({
  recentTransactions: transactions,
  transactionsPagination: paging,
});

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
        show: (rows, { transactionsPagination }) => ({
          ...(!transactionsPagination?.knownUntil && {
            recentTransactions: dedupeTransactions(rows),
          }),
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
        show: (page, entry) => ({
          ...fieldsOf(renew(listedIn(entry), page)),
          isTransactionsLoading: false,
          historyOutcome: 'loaded',
        }),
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
        show: (page, entry) =>
          isContinuedBy(entry.transactionsPagination, nextToken)
            ? fieldsOf(extend(listedIn(entry), page))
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
