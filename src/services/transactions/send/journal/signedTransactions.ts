import { base64ToBytes, bytesToBase64, decodeSignedTransaction, type Transaction } from 'algosdk';

import { NetworkService } from '@/services/network/NetworkService';
import { networkOfTransaction } from '@/services/transactions/requestNetwork';
import type { JournalEntry } from './journalEntry';

export const transactionsOf = ({ signed }: Pick<JournalEntry, 'signed'>): Transaction[] =>
  signed.map((member) => decodeSignedTransaction(base64ToBytes(member)).txn);

/** Stays the same when the user switches to another network. */
export const networkOf = ({ networkId }: Pick<JournalEntry, 'networkId'>): NetworkService =>
  NetworkService.getInstance(networkId).pinned();

/** What the journal notes of signed transactions, so that they needn't be decoded again each time. */
export function readSigned(
  members: readonly Uint8Array[],
): Pick<JournalEntry, 'transactionId' | 'signed' | 'networkId' | 'lastValid' | 'lease'> {
  const signed = members.map(bytesToBase64);
  const transactions = transactionsOf({ signed });
  const [first] = transactions;
  if (!first) throw new Error('No transaction to send');
  // Others may be of a swap provider, with leases of their own
  const { lease, lastValid } = transactions.at(-1)!;
  return {
    transactionId: first.txID(),
    signed,
    networkId: NetworkService.getInstance(networkOfTransaction(first)).getCurrentNetworkId(),
    lastValid: Math.min(...transactions.map((txn) => Number(txn.lastValid))),
    ...(lease && { lease: { id: bytesToBase64(lease), lastValid: Number(lastValid) } }),
  };
}
