import { sha256 } from '@noble/hashes/sha2.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { assignGroupID, type Transaction } from 'algosdk';

import type { BuiltTransaction } from '@/services/transactions/types';
import { journal, type RequestIdentity } from './journal';

/**
 * The lease for a request. Until a transaction has expired, the chain accepts no other one of the same sender with the
 * same lease. So a repeated request can't pay twice, even if a node reported a false error or this phone lost its data.
 */
export async function leaseFor(request: RequestIdentity): Promise<Uint8Array> {
  const turn = await journal.nextTurn(request);
  return sha256(utf8ToBytes(JSON.stringify([request.key, request.content ?? '', turn])));
}

/**
 * In a group only the last member gets the lease: it is the requested transfer, and the group is confirmed as a whole.
 */
export function withLease(built: BuiltTransaction, lease: Uint8Array): readonly Transaction[] {
  const transactions = [...(built.transactions ?? [built.txn])];
  Object.assign(transactions.at(-1)!, { lease });
  if (transactions.length === 1) return transactions;
  for (const txn of transactions) txn.group = undefined;
  return assignGroupID(transactions);
}

export const isLeaseTaken = (refusal: string) => /overlapping lease/.test(refusal);
