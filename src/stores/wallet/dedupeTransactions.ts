import type { TransactionRecord } from '../../services/network/types';

/** The rows in their order, without those that an earlier row repeats. */
export function dedupeTransactions(rows: readonly TransactionRecord[]): TransactionRecord[] {
  const seen = new Set<string>();
  return rows.filter((row) => {
    const key = row.id || contentKey(row);
    if (seen.has(key)) return false;
    seen.add(key);
    return true;
  });
}

function contentKey({ assetId, timestamp, from, to, amount }: TransactionRecord): string {
  return [assetId, timestamp, from, to, amount].map((part) => part ?? 'na').join('-');
}
