import { ignoreNotFound } from '@/services/network/api/failures';
import type { NetworkService } from '@/services/network/NetworkService';
import { checkRound } from '@/services/network/node/checkRound';
import type { TransactionStatus } from '@/services/transactions/send/journal/transactionStatus';

/**
 * Reads the status of a transaction that can be confirmed until the round `lastValid`. "unknown" if neither the node nor the
 * indexer has it. Rejects if it can't be found out.
 */
export async function readStatus(
  id: string,
  lastValid: bigint,
  network: NetworkService,
): Promise<Exclude<TransactionStatus, 'refused'>> {
  const pending = await network.getPendingTransaction(id).catch(ignoreNotFound);
  if (pending?.confirmedRound) return 'confirmed';
  if (pending && !pending.poolError) return 'pending';

  // A node only knows the transactions of the latest rounds, and it may not be the node that accepted this one
  const { lastRound } = await network.getAlgodClient().status().do();
  const search = network.getIndexerClient().searchForTransactions().txid(id).do();
  const isConfirmed = search.then(({ transactions }) => transactions.length > 0);
  if (lastRound <= lastValid)
    return (await isConfirmed.catch(() => false)) ? 'confirmed' : 'unknown';
  if (await isConfirmed) return 'confirmed';
  // There may be several indexers behind one URL, so check how far the one that answered has come
  const { currentRound } = await search;
  if (currentRound < lastValid) throw new Error(`The indexer is behind, at round ${currentRound}`);
  return 'expired';
}

/** Rejects if the node names a false one: what can still be confirmed would be taken for expired. */
export async function readLastRound(network: NetworkService): Promise<number> {
  const asking = network.getAlgodClient().status().do();
  const status = await checkRound(asking, (one) => one.lastRound, network.getIndexerClient());
  return Number(status.lastRound);
}

/** When the chain has confirmed a transaction, in ms since the epoch. Undefined if the indexer doesn't know it yet. */
export async function readConfirmationTime(
  id: string,
  network: NetworkService,
): Promise<number | undefined> {
  const { transactions } = await network.getIndexerClient().searchForTransactions().txid(id).do();
  const time = transactions[0]?.roundTime;
  return time && time * 1000;
}
