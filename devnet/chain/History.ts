/*
 * Stores each confirmed transaction once and files the same object under its id, its accounts and,
 * if it has logs, in a separate list. Both `hasLogs` and `participants` descend into inner
 * transactions, so an outer transaction is also found through what its contracts did.
 */
import type { ConfirmedTransaction, InnerTransaction } from './types.ts';

/** All confirmed transactions in order, with an index by id and by account. */
export class History {
  readonly all: ConfirmedTransaction[] = [];
  readonly byId = new Map<string, ConfirmedTransaction>();
  /** Transactions with application logs, which contain the contracts' events */
  readonly logged: ConfirmedTransaction[] = [];
  readonly #byAddress = new Map<string, ConfirmedTransaction[]>();

  add(transaction: ConfirmedTransaction): void {
    this.all.push(transaction);
    this.byId.set(transaction.id, transaction);
    if (hasLogs(transaction)) this.logged.push(transaction);
    // The set names each account once, so a payment from an account to itself appears once in its
    // list.
    for (const address of participants(transaction)) {
      const list = this.#byAddress.get(address);
      if (list) list.push(transaction);
      else this.#byAddress.set(address, [transaction]);
    }
  }

  /** Oldest first */
  of(address: string): readonly ConfirmedTransaction[] {
    return this.#byAddress.get(address) ?? [];
  }
}

/**
 * A call without logs of its own still counts if an inner transaction at any depth has some.
 */
const hasLogs = ({ effects }: InnerTransaction): boolean =>
  effects.logs.length > 0 || effects.inner.some(hasLogs);

/** The accounts whose history contains the transaction. */
export function participants({ txn, effects }: InnerTransaction): Set<string> {
  const { payment, assetTransfer, assetFreeze, applicationCall } = txn;
  const named = [
    txn.sender,
    payment?.receiver,
    payment?.closeRemainderTo,
    assetTransfer?.receiver,
    assetTransfer?.assetSender,
    assetTransfer?.closeRemainderTo,
    assetFreeze?.freezeAccount,
    ...(applicationCall?.accounts ?? []),
  ];
  // Absent fields become empty arrays and vanish. Addresses are compared as text, since a set
  // would treat two equal address objects as different.
  const all = new Set(named.flatMap((address) => address?.toString() ?? []));
  for (const inner of effects.inner) for (const address of participants(inner)) all.add(address);
  return all;
}
