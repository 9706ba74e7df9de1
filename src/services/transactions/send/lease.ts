import { sha256 } from '@noble/hashes/sha2.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { assignGroupID, encodeMsgpack, type Transaction } from 'algosdk';

import type { NetworkService } from '@/services/network/NetworkService';
import type { BuiltTransaction } from '@/services/transactions/types';
import { wait } from '@/utils/async/wait';
import { journal, type Wish } from './journal';

/**
 * Of two transactions of one sender with the same lease, the chain takes only one while the first can still be
 * confirmed. So nothing is paid twice, whatever a node says and whatever this phone has forgotten.
 */
export async function leaseFor(wish: Wish): Promise<Uint8Array> {
  const turn = await journal.turnOf(wish);
  return sha256(utf8ToBytes(JSON.stringify([wish.key, wish.summary ?? '', turn])));
}

/** A group goes through whole or not at all: its first member holds the lease for all. */
export function withLease(built: BuiltTransaction, lease: Uint8Array): readonly Transaction[] {
  const transactions = [...(built.transactions ?? [built.txn])];
  const [first] = transactions as [Transaction];
  Object.assign(first, { lease });
  if (transactions.length === 1) return transactions;
  for (const txn of transactions) txn.group = undefined;
  return assignGroupID(transactions);
}

export const isLeaseTaken = (refusal: string) => /overlapping lease/.test(refusal);

/** Which of an account's transactions has the lease. */
export interface LeaseHolder {
  transactionId: string;
  sentAt: number;
  isConfirmed: boolean;
  /** As it waits for a round. */
  signed?: Uint8Array;
}

const LOOKS = 4;
const PAUSE = 1_500;

/** An index hears of a confirmed one a moment later. Nothing when nobody can tell. */
export async function findLeaseHolder(
  { sender, lease, firstValid }: Transaction,
  network: NetworkService,
): Promise<LeaseHolder | undefined> {
  const isHolder = (other?: Uint8Array) =>
    other?.length === lease!.length && other.every((byte, i) => byte === lease![i]);
  for (let look = 1; look <= LOOKS; look++) {
    try {
      const { topTransactions } = await network
        .getAlgodClient()
        .pendingTransactionByAddress(sender)
        .do();
      const waiting = topTransactions.find(({ txn }) => isHolder(txn.lease));
      if (waiting)
        return {
          transactionId: waiting.txn.txID(),
          sentAt: Date.now(),
          isConfirmed: false,
          signed: encodeMsgpack(waiting),
        };
      const { transactions } = await network
        .getIndexerClient()
        .lookupAccountTransactions(sender.toString())
        .minRound(firstValid > LONGEST_LIFE ? firstValid - LONGEST_LIFE : 0n)
        .do();
      const row = transactions.find((other) => isHolder(other.lease));
      if (row?.id)
        return {
          transactionId: row.id,
          sentAt: (row.roundTime ?? Date.now() / 1000) * 1000,
          isConfirmed: true,
        };
    } catch (error) {
      console.warn('[TransactionService] Failed to look for an equal transaction:', error);
    }
    if (look < LOOKS) await wait(PAUSE);
  }
  return undefined;
}

/** Rounds that a transaction can be valid for. */
const LONGEST_LIFE = 1000n;
