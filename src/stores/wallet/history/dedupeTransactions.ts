import type { TransactionRecord } from '@/services/network/types';

export function dedupeTransactions(rows: readonly TransactionRecord[]): TransactionRecord[] {
  const seen = new Set<string>();
  return rows.filter((row) => {
    const key = row.isPart ? `${row.id}-${contentKey(row)}` : row.id || contentKey(row);
    if (seen.has(key)) return false;
    seen.add(key);
    return true;
  });
}

function contentKey({ assetId, timestamp, from, to, amount, copy }: TransactionRecord): string {
  return [assetId, timestamp, from, to, amount, copy].map((part) => part ?? 'na').join('-');
}
