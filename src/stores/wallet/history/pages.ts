import type { CombinedHistoryPage, TransactionRecord } from '@/services/network/types';
import type { History, HistoryPaging } from '@/stores/wallet/types';
import { dedupeTransactions } from './dedupeTransactions';

/** Merges the rows, as a page can contain token transfers that are older than rows of the next page. */
function appendRows(listed: History['transactions'], page: TransactionRecord[]) {
  const newestFirst = (a: TransactionRecord, b: TransactionRecord) => b.timestamp - a.timestamp;
  return dedupeTransactions([...listed, ...page]).sort(newestFirst);
}

/** Rows that are requested first if the newest are already known: open histories are reloaded regularly. */
const REFRESH_SIZE = 10;

/**
 * False if one of the servers can have rows between those of the page and the known ones. Strangers can fill a page with rows
 * of the same time, so then it is enough if nothing is new.
 */
function isConnected({ knownUntil, transactions }: History, page: CombinedHistoryPage): boolean {
  function isAllKnown(): boolean {
    const ids = new Set(transactions.map(({ id }) => id));
    return page.transactions.every(({ id }) => ids.has(id));
  }
  return page.spans.every(({ since }, list) => {
    const known = knownUntil?.[list] ?? 0;
    return since === 0 || since < known || (since === known && isAllKnown());
  });
}

/** Requests the newest rows: only a few, unless there are more new ones. */
export async function fetchNewestPage(
  history: History,
  pageSize: number,
  fetchPage: (limit: number) => Promise<CombinedHistoryPage>,
): Promise<CombinedHistoryPage> {
  if (history.knownUntil) {
    const page = await fetchPage(REFRESH_SIZE);
    if (isConnected(history, page)) return page;
  }
  return fetchPage(pageSize);
}

/**
 * Adds the newest page, so that the user can stay at older rows. If one of the servers has more new rows than fit on the
 * page, there would be a gap, and the page replaces the list instead.
 */
export function addNewestPage(history: History, page: CombinedHistoryPage): Partial<History> {
  const newPaging = pagingAfter(page);
  if (!history.knownUntil || !isConnected(history, page))
    return { ...newPaging, transactions: dedupeTransactions(page.transactions) };
  return {
    // Known rows first: they stay the same objects, and don't render again
    transactions: appendRows(history.transactions, page.transactions),
    knownUntil: newPaging.knownUntil,
  };
}

/** Adds the next page of older rows. */
export function addOlderPage(history: History, page: CombinedHistoryPage): Partial<History> {
  const newPaging = pagingAfter(page);
  return {
    ...newPaging,
    transactions: appendRows(history.transactions, page.transactions),
    knownUntil: history.knownUntil ?? newPaging.knownUntil,
  };
}

/** False if a new first page has replaced the list since the next page was requested. */
export const isNextPage = (paging: HistoryPaging, requestedToken?: string): boolean =>
  paging.isLoadingMore && paging.nextToken === requestedToken;

function pagingAfter({ nextToken, spans }: CombinedHistoryPage): HistoryPaging {
  return {
    nextToken,
    completeSince: Math.max(...spans.map(({ since }) => since)),
    knownUntil: spans.map(({ until }) => until),
    hasMore: !!nextToken,
    isLoadingMore: false,
  };
}
