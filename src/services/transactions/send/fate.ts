import type { Transaction } from 'algosdk';

import { statusOf } from '@/services/network/api/failures';
import type { NetworkService } from '@/services/network/NetworkService';
import { SubmissionError } from '@/services/network/node/SubmissionError';

const CONFIRMATION_ROUNDS = 10;

/**
 * What became of a transaction that may have been submitted: "sent", still "open" to be confirmed when
 * submitted again, or "expired" without ever being confirmed. Fails when nobody can tell.
 */
export async function fateOf(
  transaction: Transaction,
  network: NetworkService,
): Promise<'sent' | 'open' | 'expired'> {
  const id = transaction.txID();
  const algod = network.getAlgodClient();
  const pending = await unlessUnknown(algod.pendingTransactionInformation(id).do());
  if (pending?.confirmedRound) return 'sent';
  if (pending) {
    try {
      await network.waitForConfirmation(id, CONFIRMATION_ROUNDS);
    } catch (error) {
      if (error instanceof SubmissionError) return 'open';
    }
    return 'sent';
  }
  const { lastRound } = await algod.status().do();
  if (lastRound <= transaction.lastValid) return 'open';
  // A node remembers only the latest rounds, and an indexer knows only those it has read
  const indexer = network.getIndexerClient();
  const { round } = await indexer.makeHealthCheck().do();
  if (round < transaction.lastValid) throw new Error(`The indexer is behind, at round ${round}`);
  const indexed = await unlessUnknown(indexer.lookupTransactionByID(id).do());
  return indexed ? 'sent' : 'expired';
}

async function unlessUnknown<T>(answer: Promise<T>): Promise<T | undefined> {
  try {
    return await answer;
  } catch (error) {
    if (statusOf(error) === 404) return undefined;
    throw error;
  }
}
