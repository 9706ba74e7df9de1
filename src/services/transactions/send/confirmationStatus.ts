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
  const indexer = network.getIndexerClient();
  const isIndexed = async () => !!(await unlessUnknown(indexer.lookupTransactionByID(id).do()));
  const { lastRound } = await algod.status().do();
  if (lastRound <= transaction.lastValid)
    return (await isIndexed().catch(() => false)) ? 'confirmed' : 'open';
  const { round } = await indexer.makeHealthCheck().do();
  if (await isIndexed()) return 'confirmed';
  if (round < transaction.lastValid) throw new Error(`The indexer is behind, at round ${round}`);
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
