import { bytesToBase64, encodeMsgpack, type indexerModels, type Transaction } from 'algosdk';

import type { NetworkService } from '@/services/network/NetworkService';
import { wait } from '@/utils/async/wait';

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

/**
 * An index hears of a confirmed one a moment later. Nothing when nobody can tell, or when it does something else: an
 * application may have had it signed, with a lease of its choice.
 */
export async function findLeaseHolder(
  transaction: Transaction,
  network: NetworkService,
): Promise<LeaseHolder | undefined> {
  const { sender, firstValid } = transaction;
  const aim = aimOf(transaction);
  for (let look = 1; look <= LOOKS; look++) {
    try {
      const { topTransactions } = await network
        .getAlgodClient()
        .pendingTransactionByAddress(sender)
        .do();
      const waiting = topTransactions.find(({ txn }) => aimOf(txn) === aim);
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
      const row = transactions.find((other) => aimOfRow(other) === aim);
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

type Fact = { toString(): string } | undefined;

/** What two transactions of one wish have in common. */
const describeAim = (facts: Fact[], bytes: readonly (Uint8Array | undefined)[]) =>
  [...facts, ...bytes.map((part) => part && bytesToBase64(part))].join();

const aimOf = ({ sender, lease, rekeyTo, payment, assetTransfer, ...txn }: Transaction) => {
  const { receiver, amount } = payment ?? assetTransfer ?? {};
  const { appIndex, appArgs = [] } = txn.applicationCall ?? {};
  const ids = [assetTransfer?.assetIndex, appIndex];
  return describeAim([sender, receiver, amount, rekeyTo, ...ids], [lease, ...appArgs]);
};

const aimOfRow = ({ sender, lease, rekeyTo, ...row }: indexerModels.Transaction) => {
  const { paymentTransaction, assetTransferTransaction, applicationTransaction: call } = row;
  const { receiver, amount } = paymentTransaction ?? assetTransferTransaction ?? {};
  const ids = [assetTransferTransaction?.assetId, call?.applicationId];
  const args = call?.applicationArgs ?? [];
  return describeAim([sender, receiver, amount, rekeyTo, ...ids], [lease, ...args]);
};
