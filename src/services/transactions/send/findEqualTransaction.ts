import {
  base64ToBytes,
  bytesToBase64,
  decodeSignedTransaction,
  encodeMsgpack,
  type indexerModels,
  type Transaction,
} from 'algosdk';

import type { NetworkService } from '@/services/network/NetworkService';
import { wait } from '@/utils/async/wait';
import type { JournalEntry } from './journal';

const ATTEMPTS = 4;
const RETRY_DELAY_MS = 1_500;

/**
 * Finds the transaction in the network that does the same as this one and has taken its lease: it was sent from another
 * phone with the same keys, or by this one if a node reported a refusal but kept it. Undefined if there is none, or if
 * the one with this lease does something else: an application may have chosen the same lease for a transaction that the
 * user signed. Rejects if that can't be found out.
 */
export async function findEqualTransaction(
  entry: JournalEntry,
  network: NetworkService,
): Promise<JournalEntry | undefined> {
  const members = entry.signed.map((bytes) => decodeSignedTransaction(base64ToBytes(bytes)).txn);
  const transaction = members.find(({ lease }) => lease);
  if (!transaction) return undefined;
  const { sender, firstValid } = transaction;
  const fingerprint = fingerprintOf(transaction);
  const { topTransactions } = await network
    .getAlgodClient()
    .pendingTransactionByAddress(sender)
    .do();
  const pending = topTransactions.find(({ txn }) => fingerprintOf(txn) === fingerprint);
  if (pending) {
    const signed = [bytesToBase64(encodeMsgpack(pending))];
    const transactionId = pending.txn.txID();
    return { ...entry, transactionId, signed, sentAt: Date.now(), state: 'taken' };
  }
  const { transactions } = await network
    .getIndexerClient()
    .searchForTransactions()
    .address(sender)
    .addressRole('sender') // others can send any number of huge transactions to the account
    .minRound(firstValid > MAX_VALIDITY_ROUNDS ? firstValid - MAX_VALIDITY_ROUNDS : 0n)
    .do();
  const row = transactions.find((other) => fingerprintOfRow(other) === fingerprint);
  if (!row?.id) return undefined;
  const sentAt = (row.roundTime ?? Date.now() / 1000) * 1000;
  return { ...entry, transactionId: row.id, sentAt, state: 'confirmed' };
}

/**
 * The same for a lease that the network has just refused, so that the transaction must exist: looks several times, as
 * the indexer knows a confirmed one only a moment later.
 */
export async function awaitEqualTransaction(
  entry: JournalEntry,
  network: NetworkService,
): Promise<JournalEntry | undefined> {
  for (let attempt = 1; ; attempt++) {
    const equal = await findEqualTransaction(entry, network).catch((error) =>
      console.warn('[TransactionService] Failed to look for an equal transaction:', error),
    );
    if (equal || attempt === ATTEMPTS) return equal ?? undefined;
    await wait(RETRY_DELAY_MS);
  }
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
