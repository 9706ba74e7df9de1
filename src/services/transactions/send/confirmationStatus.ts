import type { Transaction } from 'algosdk';

import { ignoreNotFound } from '@/services/network/api/failures';
import type { NetworkService } from '@/services/network/NetworkService';

/** "notFound": neither the node nor the indexer has it, but it hasn't expired and can still be confirmed. */
export type ConfirmationStatus = 'confirmed' | 'pending' | 'notFound' | 'expired';

/** Reads the status of a transaction that may have been submitted. Rejects if it can't be determined. */
export async function readConfirmationStatus(
  transaction: Transaction,
  network: NetworkService,
): Promise<ConfirmationStatus> {
  const id = transaction.txID();
  const algod = network.getAlgodClient();
  const pending = await algod.pendingTransactionInformation(id).do().catch(ignoreNotFound);
  if (pending?.confirmedRound) return 'confirmed';
  if (pending && !pending.poolError) return 'pending';

  // A node only knows the transactions of the latest rounds, and it may not be the node that accepted this one
  const { lastRound } = await algod.status().do();
  const search = network.getIndexerClient().searchForTransactions().txid(id).do();
  const isConfirmed = search.then(({ transactions }) => transactions.length > 0);
  if (lastRound <= transaction.lastValid)
    return (await isConfirmed.catch(() => false)) ? 'confirmed' : 'notFound';
  if (await isConfirmed) return 'confirmed';
  // There may be several indexers behind one URL, so check how far the one that answered has come
  const { currentRound } = await search;
  if (currentRound < transaction.lastValid)
    throw new Error(`The indexer is behind, at round ${currentRound}`);
  return 'expired';
}
