import type { ConfirmedTransaction, InnerTransaction } from './types.ts';

/** Every confirmed transaction in order, findable by id and by the accounts it concerns. */
export class History {
  readonly all: ConfirmedTransaction[] = [];
  readonly byId = new Map<string, ConfirmedTransaction>();
  readonly #byAddress = new Map<string, ConfirmedTransaction[]>();

  add(transaction: ConfirmedTransaction): void {
    this.all.push(transaction);
    this.byId.set(transaction.id, transaction);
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

/** The accounts in whose history a transaction appears. */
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
  const all = new Set(named.flatMap((address) => address?.toString() ?? []));
  for (const inner of effects.inner) for (const address of participants(inner)) all.add(address);
  return all;
}
