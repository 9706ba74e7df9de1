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
  const holder = transactions.find(({ lease }) => lease);
  return {
    transactionId: first.txID(),
    signed,
    networkId: NetworkService.getInstance(networkOfTransaction(first)).getCurrentNetworkId(),
    lastValid: Math.min(...transactions.map(({ lastValid }) => Number(lastValid))),
    ...(holder && {
      lease: { id: bytesToBase64(holder.lease!), lastValid: Number(holder.lastValid) },
    }),
  };
}
