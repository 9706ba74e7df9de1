import { sha256 } from '@noble/hashes/sha2.js';
import { randomBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { assignGroupID, base64ToBytes, decodeUnsignedTransaction, type Transaction } from 'algosdk';

import type { JournalEntry } from '@/services/transactions/send/journal/journalEntry';
import type { BuiltTransaction } from '@/services/transactions/types';
import { findEarlier, isReplaceable, type RequestIdentity } from './earlier';

/**
 * The chain accepts no other transaction of the same sender with the same lease until the round `lastValid`. So of several
 * with the same lease and the same `lastValid` only one is ever confirmed, whatever nodes say and whatever is lost.
 */
export interface Lease {
  lease: Uint8Array;
  /** Absent if no other transaction has this lease, as far as this phone knows. */
  lastValid?: bigint;
}

/**
 * The lease for the next transaction of a request. An earlier one whose place it takes hands on its own, so that only one of
 * them is confirmed.
 *
 * Otherwise it is computed from the request. An equal request on another phone, or after data loss, thus gets the same one
 * and can't pay twice. Changes of an account's state don't need this, as the state tells what is left to do.
 */
export function chooseLease(all: readonly JournalEntry[], request: RequestIdentity): Lease {
  const { key, content = '', repeats = 0, isStateChange } = request;
  const replaced = findEarlier(all, request).find((entry) => isReplaceable(entry, request));
  if (replaced?.lease) {
    const { id, lastValid } = replaced.lease;
    return { lease: base64ToBytes(id), lastValid: BigInt(lastValid) };
  }
  return {
    lease: isStateChange
      ? randomBytes(32)
      : sha256(utf8ToBytes(JSON.stringify([key, content, repeats]))),
  };
}

/**
 * In a group only the last member gets the lease: it is the requested transfer, and the group is confirmed as a whole.
 * Changes copies, as the built transactions stay in a cache.
 */
export function withLease(built: BuiltTransaction, lease: Lease): readonly Transaction[] {
  const transactions = (built.transactions ?? [built.txn]).map((txn) =>
    decodeUnsignedTransaction(txn.toByte()),
  );
  Object.assign(transactions.at(-1)!, lease);
  if (transactions.length === 1) return transactions;
  for (const txn of transactions) txn.group = undefined;
  return assignGroupID(transactions);
}
