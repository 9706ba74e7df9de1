import type { TransactionRecord } from '@/services/network/types';

type Numeric = bigint | number;

/** A transaction as a route parameter. Navigation state is saved as JSON, which can't contain a `bigint`. */
export type SerializedTransaction = Omit<TransactionRecord, 'amount' | 'fee' | 'confirmedRound'> & {
  amount: string | number;
  fee: string | number;
  confirmedRound?: string | number;
};

export type RouteTransaction = Omit<TransactionRecord, 'amount' | 'fee' | 'confirmedRound'> & {
  amount: Numeric;
  fee: Numeric;
  confirmedRound?: Numeric;
};

export function serializeTransactionForNavigation(
  transaction: RouteTransaction,
): SerializedTransaction {
  return {
    ...transaction,
    amount: ensureNumericSerializable(transaction.amount),
    fee: ensureNumericSerializable(transaction.fee),
    confirmedRound: serializeNumeric(transaction.confirmedRound),
  };
}

export function deserializeTransactionFromNavigation(
  transaction: SerializedTransaction,
): RouteTransaction {
  return {
    ...transaction,
    amount: ensureNumeric(transaction.amount),
    fee: ensureNumeric(transaction.fee),
    confirmedRound: deserializeNumeric(transaction.confirmedRound),
  };
}

function serializeNumeric(value: Numeric | undefined): string | number | undefined {
  return typeof value === 'bigint' ? value.toString() : (value ?? undefined);
}

function ensureNumericSerializable(value: Numeric | undefined): string | number {
  const written = serializeNumeric(value);
  if (written === undefined) console.warn('A transaction lacks an amount; it travels as 0');
  return written ?? '0';
}

function deserializeNumeric(value: unknown): Numeric | undefined {
  if (value === undefined || value === null || typeof value === 'number') return value ?? undefined;
  const text = String(value);
  if (/^-?\d+$/.test(text)) return BigInt(text);
  return Number.isFinite(Number(text)) ? Number(text) : undefined;
}

function ensureNumeric(value: unknown): Numeric {
  const read = deserializeNumeric(value);
  if (read === undefined) console.warn("A transaction's amount can't be read; it shows as 0");
  return read ?? 0;
}
