import { base64ToBytes, decodeSignedTransaction, type Transaction } from 'algosdk';

import { getCauseChain, toError } from '@/utils/errors/errorCauses';
import { wait } from '@/utils/async/wait';
import type { NetworkService } from '@/services/network/NetworkService';
import { SubmissionError } from '@/services/network/node/SubmissionError';
import { nodeMessageOf } from './explainFailure';
import { type ConfirmationStatus, readConfirmationStatus } from './confirmationStatus';
import { journal, type JournalEntry } from './journal';

const FIRST_RETRY_DELAY_MS = 500;
const CONFIRMATION_ROUNDS = 10;

export interface SubmitOptions {
  network: NetworkService;
  attempts?: number;
  /** False if it is enough that a node has accepted the transaction. */
  awaitsConfirmation?: boolean;
}

/** "taken": accepted by a node, but not known to be confirmed. A refusal is final. */
export type SubmitResult = 'confirmed' | 'taken' | 'unknown' | { refusal: string };

export const EXPIRED = { refusal: 'It expired before the network confirmed it.' };

/** As a group is only confirmed as a whole, it expires together with this member. */
export const firstToExpire = ({ signed }: JournalEntry): Transaction =>
  signed
    .map((member) => decodeSignedTransaction(base64ToBytes(member)).txn)
    .reduce((first, other) => (other.lastValid < first.lastValid ? other : first));

/** Undefined if the status can't be read. */
export const lookUpStatus = (
  entry: JournalEntry,
  network: NetworkService,
): Promise<ConfirmationStatus | undefined> =>
  readConfirmationStatus(firstToExpire(entry), network).catch(() => undefined);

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
      await journal.advance(entry.transactionId, 'taken');
      return awaitConfirmation(entry, submission, mayHaveArrived);
    }
    mayHaveArrived ||= !(failure instanceof SubmissionError && failure.code === 'refused');
    if (attempt < attempts) {
      await wait(FIRST_RETRY_DELAY_MS * 2 ** (attempt - 1));
      continue;
    }
    if (!mayHaveArrived) return { refusal: refusalReason(failure) };
    const status = await lookUpStatus(entry, network);
    if (status === 'pending') return awaitConfirmation(entry, submission, true);
    return status === 'confirmed' ? status : status === 'expired' ? EXPIRED : 'unknown';
  }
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
