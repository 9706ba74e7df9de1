import type { TransactionRecord } from '@/services/network/types';

/**
 * The rows that a history shows. Left out are calls whose transfers have rows of their own, and balance guards, as
 * they move nothing. At least one row of a group is always shown.
 */
export function listedRows(rows: readonly TransactionRecord[]): TransactionRecord[] {
  const callsWithTransfers = new Set(rows.filter(({ isPart }) => isPart).map(({ id }) => id));
  const groups = new Set(rows.filter((row) => !row.isBalanceGuard).map(({ group }) => group));
  return rows.filter((row) => {
    if (row.isBalanceGuard) return !groups.has(row.group);
    return row.type !== 'application-call' || !!row.rekeyTo || !callsWithTransfers.has(row.id);
  });
}

/**
 * The fees of a listed row's transaction and of the balance guards that were left out. Undefined if unknown: the service
 * that reports token transfers doesn't know the fee of the call.
 */
export function feesOf(row: TransactionRecord, rows: readonly TransactionRecord[]) {
  const transaction = row.isArc200
    ? rows.find(({ id, isArc200 }) => id === row.id && !isArc200)
    : row;
  const guards = row.isBalanceGuard
    ? []
    : rows.filter(({ isBalanceGuard, group }) => isBalanceGuard && group === transaction?.group);
  return { fee: transaction?.fee, guardFee: guards.reduce((sum, { fee }) => sum + fee, 0n) };
}
