import { base64ToBytes, decodeSignedTransaction, type Transaction } from 'algosdk';

import { getCauseChain, toError } from '@/utils/errors/errorCauses';
import { wait } from '@/utils/async/wait';
import type { NetworkService } from '@/services/network/NetworkService';
import { SubmissionError } from '@/services/network/node/SubmissionError';
import { wordsOf } from './explainFailure';
import { type ConfirmationStatus, readConfirmationStatus } from './confirmationStatus';
import { journal, type JournalEntry } from './journal';

const FIRST_PAUSE = 500;
const CONFIRMATION_ROUNDS = 10;

export interface Submission {
  network: NetworkService;
  attempts?: number;
  /** False: it is enough that a node has taken it. */
  awaitsConfirmation?: boolean;
}

/** A refusal is final. */
export type Verdict = 'confirmed' | 'taken' | 'unknown' | { refusal: string };

export const EXPIRED = { refusal: 'It expired before the network confirmed it.' };

/** A group is confirmed whole or not at all, and dies with its first member to expire. */
export const firstToExpire = ({ signed }: JournalEntry): Transaction =>
  signed
    .map((member) => decodeSignedTransaction(base64ToBytes(member)).txn)
    .reduce((first, other) => (other.lastValid < first.lastValid ? other : first));

/** Nothing when nobody can tell. */
export const lookUp = (
  entry: JournalEntry,
  network: NetworkService,
): Promise<ConfirmationStatus | undefined> =>
  readConfirmationStatus(firstToExpire(entry), network).catch(() => undefined);

/**
 * Once these bytes may have arrived, no refusal counts: it may be a gateway's, or that of a second node
 * behind the same address. From then on only their expiry is a failure.
 */
export async function submitWithRetries(
  entry: JournalEntry,
  submission: Submission,
  mayHaveArrived: boolean,
): Promise<Verdict> {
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
      await wait(FIRST_PAUSE * 2 ** (attempt - 1));
      continue;
    }
    if (!mayHaveArrived) return { refusal: nodeWords(failure) };
    const fate = await lookUp(entry, network);
    if (fate === 'pending') return awaitConfirmation(entry, submission, true);
    return fate === 'confirmed' ? fate : fate === 'expired' ? EXPIRED : 'unknown';
  }
}

/** Of what a node has taken. `mayBeElsewhere`: another node may hold it too, so this one's no is not final. */
export async function awaitConfirmation(
  { transactionId }: JournalEntry,
  { network, awaitsConfirmation = true }: Submission,
  mayBeElsewhere: boolean,
): Promise<Verdict> {
  if (!awaitsConfirmation) return 'taken';
  try {
    await network.waitForConfirmation(transactionId, CONFIRMATION_ROUNDS);
    return 'confirmed';
  } catch (error) {
    if (error instanceof SubmissionError)
      return mayBeElsewhere ? 'unknown' : { refusal: nodeWords(error) };
    console.warn('Transaction submitted but confirmation wait failed:', error);
    return 'taken';
  }
}

const nodeWords = (error: Error) => wordsOf(getCauseChain(error).at(-1)!);
