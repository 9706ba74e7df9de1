import { bytesToBase64, encodeMsgpack, type indexerModels, type Transaction } from 'algosdk';

import type { NetworkService } from '@/services/network/NetworkService';
import { wait } from '@/utils/async/wait';

/** A transaction in the network that does the same and has the same lease. */
export interface EqualTransaction {
  transactionId: string;
  sentAt: number;
  isConfirmed: boolean;
  /** Its encoded bytes, while it is pending. */
  signed?: Uint8Array;
}

const ATTEMPTS = 4;
const RETRY_DELAY_MS = 1_500;

/**
 * Finds the sender's transaction that has taken the lease of `transaction`. Tries several times, as the indexer knows a
 * confirmed transaction only a moment later. Undefined if none is found, or if the one with this lease does something
 * else: an application may have chosen the same lease for a transaction that the user signed.
 */
export async function findEqualTransaction(
  transaction: Transaction,
  network: NetworkService,
): Promise<EqualTransaction | undefined> {
  const { sender, firstValid } = transaction;
  const fingerprint = fingerprintOf(transaction);
  for (let attempt = 1; attempt <= ATTEMPTS; attempt++) {
    try {
      const { topTransactions } = await network
        .getAlgodClient()
        .pendingTransactionByAddress(sender)
        .do();
      const pending = topTransactions.find(({ txn }) => fingerprintOf(txn) === fingerprint);
      if (pending)
        return {
          transactionId: pending.txn.txID(),
          sentAt: Date.now(),
          isConfirmed: false,
          signed: encodeMsgpack(pending),
        };
      const { transactions } = await network
        .getIndexerClient()
        .searchForTransactions()
        .address(sender)
        .addressRole('sender') // others can send any number of huge transactions to the account
        .minRound(firstValid > MAX_VALIDITY_ROUNDS ? firstValid - MAX_VALIDITY_ROUNDS : 0n)
        .do();
      const row = transactions.find((other) => fingerprintOfRow(other) === fingerprint);
      if (row?.id)
        return {
          transactionId: row.id,
          sentAt: (row.roundTime ?? Date.now() / 1000) * 1000,
          isConfirmed: true,
        };
    } catch (error) {
      console.warn('[TransactionService] Failed to look for an equal transaction:', error);
    }
    if (attempt < ATTEMPTS) await wait(RETRY_DELAY_MS);
  }
  return undefined;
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
