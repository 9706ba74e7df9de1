import { sha256 } from '@noble/hashes/sha2.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { assignGroupID, type Transaction } from 'algosdk';

import type { BuiltTransaction } from '@/services/transactions/types';
import { journal, type Wish } from './journal';

/**
 * Of two transactions of one sender with the same lease, the chain takes only one while the first can still be
 * confirmed. So nothing is paid twice, whatever a node says and whatever this phone has forgotten.
 */
export async function leaseFor(wish: Wish): Promise<Uint8Array> {
  const turn = await journal.turnOf(wish);
  return sha256(utf8ToBytes(JSON.stringify([wish.key, wish.summary ?? '', turn])));
}

/** A group goes through whole or not at all: its last member, which is what was asked for, holds the lease for all. */
export function withLease(built: BuiltTransaction, lease: Uint8Array): readonly Transaction[] {
  const transactions = [...(built.transactions ?? [built.txn])];
  Object.assign(transactions.at(-1)!, { lease });
  if (transactions.length === 1) return transactions;
  for (const txn of transactions) txn.group = undefined;
  return assignGroupID(transactions);
}

export const isLeaseTaken = (refusal: string) => /overlapping lease/.test(refusal);
