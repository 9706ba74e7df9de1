import type { TransactionRecord } from '@/services/network/types';

/**
 * The rows in their order, without those that an earlier row repeats. One call can move several tokens:
 * each movement has a row of its own, and the call none.
 */
export function dedupeTransactions(rows: readonly TransactionRecord[]): TransactionRecord[] {
  const callsThatMoved = new Set(rows.filter(({ isArc200 }) => isArc200).map(({ id }) => id));
  const seen = new Set<string>();
  return rows.filter((row) => {
    if (row.type === 'application-call' && callsThatMoved.has(row.id)) return false;
    const key =
      row.isArc200 || row.isRemainder ? `${row.id}-${contentKey(row)}` : row.id || contentKey(row);
    if (seen.has(key)) return false;
    seen.add(key);
    return true;
  });
}

function contentKey({ assetId, timestamp, from, to, amount }: TransactionRecord): string {
  return [assetId, timestamp, from, to, amount].map((part) => part ?? 'na').join('-');
}
