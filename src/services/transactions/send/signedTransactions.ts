import { base64ToBytes, bytesToBase64, decodeSignedTransaction, type Transaction } from 'algosdk';

import { NetworkService } from '@/services/network/NetworkService';
import { networkOfTransaction } from '@/services/transactions/requestNetwork';
import type { SentTransaction } from './journalEntry';

type Signed = Pick<SentTransaction, 'signed'>;

export const transactionsOf = ({ signed }: Signed): Transaction[] =>
  signed.map((member) => decodeSignedTransaction(base64ToBytes(member)).txn);

/** Stays the same when the user switches to another network. */
export const networkOf = (sent: Signed): NetworkService =>
  NetworkService.getInstance(networkOfTransaction(transactionsOf(sent)[0])).pinned();

/** The last round in which it can be confirmed. A group is only confirmed as a whole. */
export const expiryOf = (sent: Signed): bigint =>
  transactionsOf(sent)
    .map(({ lastValid }) => lastValid)
    .reduce((first, other) => (other < first ? other : first));

/** In how many rounds it can still be confirmed. 0 if it can't any more. */
export async function countRemainingRounds(sent: Signed): Promise<number> {
  const { lastRound } = await networkOf(sent).getAlgodClient().status().do();
  return Math.max(0, Number(expiryOf(sent) - lastRound) + 1);
}

/** The member of a group that has a lease. */
export const leaseHolderOf = (sent: Signed): Transaction | undefined =>
  transactionsOf(sent).find(({ lease }) => lease);

/** Whether the chain can confirm only one of the two, ever: they have the same lease, and it ends for both at once. */
export function excludeEachOther(one: Signed, other: Signed): boolean {
  const [a, b] = [leaseHolderOf(one), leaseHolderOf(other)];
  if (!a || !b) return false;
  return (
    a.lastValid === b.lastValid &&
    a.sender.toString() === b.sender.toString() &&
    bytesToBase64(a.lease!) === bytesToBase64(b.lease!)
  );
}
