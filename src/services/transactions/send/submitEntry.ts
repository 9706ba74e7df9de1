import { base64ToBytes } from 'algosdk';

import { SubmissionError } from '@/services/network/node/SubmissionError';
import { getCauseChain, toError } from '@/utils/errors/errorCauses';
import { wait } from '@/utils/async/wait';
import type { SendRequest } from '@/services/transactions/sendRequest';
import { nodeMessageOf } from './explainFailure';
import type { JournalEntry } from './journalEntry';
import { isLeaseTaken } from './lease';
import { noteStatus } from './noteStatus';
import { refreshEntry } from './refreshEntry';
import { networkOf } from './signedTransactions';
import { isOpen } from './transactionStatus';

const FIRST_RETRY_DELAY_MS = 500;
const CONFIRMATION_ROUNDS = 10;
const LOOKUPS = 4;
const LOOKUP_DELAY_MS = 1_500;

interface SubmitOptions extends Pick<SendRequest, 'attempts' | 'awaitsConfirmation'> {
  /** An earlier attempt may have reached a node. Then nobody can say that it was refused. */
  mayHaveArrived?: boolean;
}

/** Submits the transactions of an entry and waits for their confirmation. Returns the entry as it is then. */
export async function submitEntry(
  entry: JournalEntry,
  { attempts = 3, awaitsConfirmation, mayHaveArrived = false }: SubmitOptions,
): Promise<JournalEntry> {
  const network = networkOf(entry);
  const signed = entry.signed.map(base64ToBytes);
  for (let attempt = 1; ; attempt++) {
    const failure = await network.sendRawTransaction(signed).then(() => undefined, toError);
    if (!failure) {
      const accepted = await noteStatus(entry, 'pending');
      return awaitsConfirmation === false ? accepted : awaitConfirmation(accepted, mayHaveArrived);
    }
    const isRefused = failure instanceof SubmissionError && failure.code === 'refused';
    const refusal = isRefused ? refusalOf(failure) : undefined;
    mayHaveArrived ||= !isRefused;
    if (attempt >= attempts || isLeaseTaken(refusal))
      return judgeFailure(entry, refusal, mayHaveArrived);
    await wait(FIRST_RETRY_DELAY_MS * 2 ** (attempt - 1));
  }
}

/**
 * Finds out whether a transaction has arrived although a node has refused it or didn't answer: phones repeat a request by
 * themselves if its connection breaks, and then the node refuses what it has already accepted.
 */
async function judgeFailure(
  entry: JournalEntry,
  refusal: string | undefined,
  mayHaveArrived: boolean,
): Promise<JournalEntry> {
  // The network has this transaction or an alternative. If it is confirmed, the indexer knows it only a moment later
  const isTaken = isLeaseTaken(refusal);
  let found = await refreshEntry(entry);
  for (let lookups = 1; isTaken && lookups < LOOKUPS && !isKnown(found); lookups++) {
    await wait(LOOKUP_DELAY_MS);
    found = await refreshEntry(entry);
  }
  if (found?.status === 'pending') return awaitConfirmation(found, true);
  if (found && !isOpen(found)) return found;
  const isRefused = found && !mayHaveArrived && !isTaken;
  return noteStatus(entry, isRefused ? 'refused' : 'unknown', refusal);
}

const isKnown = (found?: JournalEntry) => found && (found.status === 'pending' || !isOpen(found));

/** For a transaction that a node has accepted. */
export async function awaitConfirmation(
  entry: JournalEntry,
  mayHaveArrived: boolean,
): Promise<JournalEntry> {
  try {
    await networkOf(entry).waitForConfirmation(entry.transactionId, CONFIRMATION_ROUNDS);
    return await noteStatus(entry, 'confirmed');
  } catch (error) {
    // The node has dropped it
    if (error instanceof SubmissionError) {
      const refusal = refusalOf(error);
      const isUnclear = mayHaveArrived || isLeaseTaken(refusal);
      return noteStatus(entry, isUnclear ? 'unknown' : 'refused', refusal);
    }
    console.warn('Transaction submitted but confirmation wait failed:', error);
    return entry;
  }
}

const refusalOf = (error: Error) => nodeMessageOf(getCauseChain(error).at(-1)!);
