import { base64ToBytes } from 'algosdk';

import { getCauseChain, toError } from '@/utils/errors/errorCauses';
import { wait } from '@/utils/async/wait';
import type { NetworkService } from '@/services/network/NetworkService';
import { SubmissionError } from '@/services/network/node/SubmissionError';
import { nodeMessageOf } from './explainFailure';
import { awaitEqualTransaction } from './findEqualTransaction';
import { journal, type JournalEntry } from './journal';
import { isLeaseTaken } from './lease';
import { lookUpEntry } from './lookUpEntry';

const FIRST_RETRY_DELAY_MS = 500;
const CONFIRMATION_ROUNDS = 10;

export interface SubmitOptions {
  network: NetworkService;
  attempts?: number;
  /** False if it is enough that a node has accepted the transaction. */
  awaitsConfirmation?: boolean;
  /** Called once for each transaction that was sent, even if the caller no longer waits for the outcome. */
  onSent?: (transactionId: string) => Promise<void>;
}

/**
 * "taken": accepted by a node, but not known to be confirmed. A refusal is final. `equal` was sent instead, from another
 * phone.
 */
export type SubmitResult =
  'confirmed' | 'taken' | 'unknown' | { refusal: string } | { equal: JournalEntry };

export const EXPIRED = { refusal: 'It expired before the network confirmed it.' };

/**
 * Once a node may have received the transactions (`mayHaveArrived`), a refusal proves nothing: it may come from a
 * gateway, or from another node behind the same URL. From then on they only fail by expiring.
 */
export async function submitWithRetries(
  entry: JournalEntry,
  submission: SubmitOptions,
  mayHaveArrived: boolean,
): Promise<SubmitResult> {
  const { network, attempts = 3 } = submission;
  const signed = entry.signed.map(base64ToBytes);
  for (let attempt = 1; ; attempt++) {
    const failure = await network.sendRawTransaction(signed).then(() => undefined, toError);
    if (!failure) {
      await noteSent(entry, 'taken', submission);
      return awaitConfirmation(entry, submission, mayHaveArrived);
    }
    mayHaveArrived ||= !(failure instanceof SubmissionError && failure.code === 'refused');
    if (attempt < attempts) {
      await wait(FIRST_RETRY_DELAY_MS * 2 ** (attempt - 1));
      continue;
    }
    return findResult(entry, submission, refusalReason(failure), mayHaveArrived);
  }
}

export async function noteSent(
  { transactionId }: JournalEntry,
  state: 'taken' | 'confirmed',
  { onSent }: SubmitOptions,
): Promise<void> {
  if (!(await journal.advance(transactionId, state))) return;
  await onSent?.(transactionId).catch((error) =>
    console.warn('[TransactionService] Failed after sending:', error),
  );
}

/** After the last attempt has failed. */
async function findResult(
  entry: JournalEntry,
  submission: SubmitOptions,
  refusal: string,
  mayHaveArrived: boolean,
): Promise<SubmitResult> {
  const isTaken = isLeaseTaken(refusal);
  if (!mayHaveArrived && !isTaken) return { refusal };
  // Phones repeat an HTTP request if its connection broke, so the lease may be taken by this very transaction
  const found = await lookUpEntry(entry, submission.network);
  if (found.entry !== entry) return { equal: found.entry };
  if (found.status === 'pending') return awaitConfirmation(entry, submission, true);
  if (found.status === 'confirmed') return 'confirmed';
  if (found.status === 'expired') return EXPIRED;
  if (!found.status || !isTaken) return 'unknown';
  const equal = await awaitEqualTransaction(entry, submission.network);
  if (!equal) return mayHaveArrived ? 'unknown' : { refusal };
  await journal.add(equal, entry.transactionId);
  return { equal };
}

/**
 * For a transaction that a node has accepted. `mayBeElsewhere`: another node may have it too, so a rejection by this
 * node isn't final.
 */
export async function awaitConfirmation(
  { transactionId }: JournalEntry,
  { network, awaitsConfirmation = true }: SubmitOptions,
  mayBeElsewhere: boolean,
): Promise<SubmitResult> {
  if (!awaitsConfirmation) return 'taken';
  try {
    await network.waitForConfirmation(transactionId, CONFIRMATION_ROUNDS);
    return 'confirmed';
  } catch (error) {
    if (error instanceof SubmissionError)
      return mayBeElsewhere ? 'unknown' : { refusal: refusalReason(error) };
    console.warn('Transaction submitted but confirmation wait failed:', error);
    return 'taken';
  }
}

const refusalReason = (error: Error) => nodeMessageOf(getCauseChain(error).at(-1)!);
