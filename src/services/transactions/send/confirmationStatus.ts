import type { Transaction } from 'algosdk';

import { statusOf } from '@/services/network/api/failures';
import type { NetworkService } from '@/services/network/NetworkService';

/** "open": nobody knows of it, but it may be on its way, and can still be confirmed. */
export type ConfirmationStatus = 'confirmed' | 'pending' | 'open' | 'expired';

/** What became of a transaction that may have been submitted. Fails when nobody can tell. */
export async function readConfirmationStatus(
  transaction: Transaction,
  network: NetworkService,
): Promise<ConfirmationStatus> {
  const id = transaction.txID();
  const algod = network.getAlgodClient();
  const pending = await unlessUnknown(algod.pendingTransactionInformation(id).do());
  if (pending?.confirmedRound) return 'confirmed';
  if (pending && !pending.poolError) return 'pending';

  // A node remembers only the latest rounds, and may be another than the one that took it
  const { lastRound } = await algod.status().do();
  const search = network.getIndexerClient().searchForTransactions().txid(id).do();
  const isConfirmed = search.then(({ transactions }) => transactions.length > 0);
  if (lastRound <= transaction.lastValid)
    return (await isConfirmed.catch(() => false)) ? 'confirmed' : 'open';
  if (await isConfirmed) return 'confirmed';
  // Of several indexers behind one address, each knows only how far it has come itself
  const { currentRound } = await search;
  if (currentRound < transaction.lastValid)
    throw new Error(`The indexer is behind, at round ${currentRound}`);
  return 'expired';
}

async function unlessUnknown<T>(answer: Promise<T>): Promise<T | undefined> {
  try {
    return await answer;
  } catch (error) {
    if (statusOf(error) === 404) return undefined;
    throw error;
  }
}
