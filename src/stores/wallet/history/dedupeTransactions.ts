import type { TransactionRecord } from '@/services/network/types';

/**
 * Removes duplicates. An application call that transferred ARC-200 tokens has a row for each transfer, and none for the
 * call itself.
 */
export function dedupeTransactions(rows: readonly TransactionRecord[]): TransactionRecord[] {
  const callsWithTransfers = new Set(rows.filter(({ isArc200 }) => isArc200).map(({ id }) => id));
  const seen = new Set<string>();
  return rows.filter((row) => {
    if (row.type === 'application-call' && callsWithTransfers.has(row.id)) return false;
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
