import { bytesToBase64, type indexerModels, type Transaction } from 'algosdk';

import type { NetworkService } from '@/services/network/NetworkService';
import { VALIDITY_ROUNDS } from '@/services/transactions/validity';

interface Found {
  transactionId: string;
  lastValid: number;
  /** In ms since the epoch. */
  sentAt: number;
}

/**
 * Finds the confirmed transaction that does the same as these and has taken their lease. It was sent by another phone with
 * the same keys, unless it is one of these themselves. Undefined if there is none, or if the one with this lease does
 * something else: an application may have chosen the same lease for a transaction that the user signed. Rejects if that
 * can't be found out.
 */
export async function findWithSameLease(
  members: readonly Transaction[],
  network: NetworkService,
): Promise<Found | undefined> {
  const transaction = members.at(-1); // only this one has a lease of the wallet
  if (!transaction?.lease) return undefined;
  const { sender, firstValid, lastValid } = transaction;
  const fingerprint = fingerprintOf(transaction);
  const { transactions } = await network
    .getIndexerClient()
    .searchForTransactions()
    .address(sender)
    .addressRole('sender') // others can send any number of huge transactions to the account
    .minRound(firstValid > MAX_VALIDITY_ROUNDS ? firstValid - MAX_VALIDITY_ROUNDS : 0n)
    .maxRound(lastValid) // what came later has nothing to do with these
    .do();
  // The lease of an older one had ended when this one was made, so that is another payment
  const row = transactions.find(
    (other) =>
      other.lastValid >= lastValid - BigInt(VALIDITY_ROUNDS) &&
      fingerprintOfRow(other) === fingerprint,
  );
  if (!row?.id) return undefined;
  const sentAt = (row.roundTime ?? Date.now() / 1000) * 1000;
  return { transactionId: row.id, lastValid: Number(row.lastValid), sentAt };
}

/** The chain's limit. */
const MAX_VALIDITY_ROUNDS = 1000n;

type Field = { toString(): string } | undefined;

/** Two transactions of the same request are equal in these fields, but for example not in their validity. */
const joinFields = (fields: Field[], bytes: readonly (Uint8Array | undefined)[]) =>
  [...fields, ...bytes.map((part) => part && bytesToBase64(part))].join();

const fingerprintOf = ({ sender, lease, rekeyTo, payment, assetTransfer, ...txn }: Transaction) => {
  const { receiver, amount } = payment ?? assetTransfer ?? {};
  const { appIndex, appArgs = [] } = txn.applicationCall ?? {};
  const ids = [assetTransfer?.assetIndex, appIndex];
  return joinFields([sender, receiver, amount, rekeyTo, ...ids], [lease, ...appArgs]);
};

const fingerprintOfRow = ({ sender, lease, rekeyTo, ...row }: indexerModels.Transaction) => {
  const { paymentTransaction, assetTransferTransaction, applicationTransaction: call } = row;
  const { receiver, amount } = paymentTransaction ?? assetTransferTransaction ?? {};
  const ids = [assetTransferTransaction?.assetId, call?.applicationId];
  const args = call?.applicationArgs ?? [];
  return joinFields([sender, receiver, amount, rekeyTo, ...ids], [lease, ...args]);
};
