import { base64ToBytes } from 'algosdk';

import { SubmissionError } from '@/services/network/node/SubmissionError';
import { nodeMessageOf } from '@/services/transactions/explainFailure';
import { isLeaseTaken } from '@/services/transactions/refusals';
import type { SendRequest } from '@/services/transactions/sendRequest';
import { wait } from '@/utils/async/wait';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { getCauseChain, toError } from '@/utils/errors/errorCauses';
import { journal } from './journal/journal';
import { findConfirmedInstead, type JournalEntry } from './journal/journalEntry';
import { noteStatus } from './journal/noteStatus';
import { networkOf } from './journal/signedTransactions';
import { isOpen } from './journal/transactionStatus';
import { lookUpWithRivals } from './lookUp/lookUpEntry';

const FIRST_RETRY_DELAY_MS = 500;
const CONFIRMATION_ROUNDS = 10;
const LOOKUPS = 4;
const LOOKUP_DELAY_MS = 1_500;
/** After that, a refusal is only called unclear. */
const MAX_LOOKUP_MS = 10_000;

interface SubmitOptions extends Pick<SendRequest, 'attempts' | 'awaitsConfirmation'> {
  /** An earlier attempt may have reached a node. Then nobody can say that it was refused. */
  mayHaveArrived?: boolean;
}

/** Submits a transaction and waits for its confirmation. The journal says then what is known of it. */
export async function submitEntry(
  entry: JournalEntry,
  { attempts = 3, awaitsConfirmation, mayHaveArrived = false }: SubmitOptions,
): Promise<void> {
  const network = networkOf(entry);
  const signed = entry.signed.map(base64ToBytes);
  for (let attempt = 1; ; attempt++) {
    const failure = await network.sendRawTransaction(signed).then(() => undefined, toError);
    if (!failure) {
      await noteStatus(entry, 'pending');
      if (awaitsConfirmation !== false) await awaitConfirmation(entry, mayHaveArrived);
      return;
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
): Promise<void> {
  const isTaken = isLeaseTaken(refusal);
  let found: JournalEntry | undefined;
  for (let lookups = 1; lookups <= LOOKUPS; lookups++) {
    found = await withTimeLimit(lookUpWithRivals(entry), MAX_LOOKUP_MS);
    if (found && !isOpen(found)) return;
    if (found?.status === 'pending') return awaitConfirmation(entry, true);
    const rivals = await journal.findOpenRivals(entry);
    const pending = rivals.find(({ status }) => status === 'pending');
    if (pending) await awaitConfirmation(pending, true);
    // The network has this one or another with its lease. If it is confirmed, the indexer knows it only a moment later
    if (!isTaken || findConfirmedInstead(await journal.findAll(), entry)) break;
    if (lookups < LOOKUPS) await wait(LOOKUP_DELAY_MS);
  }
  const isRefused = found && !mayHaveArrived && !isTaken;
  await noteStatus(entry, isRefused ? 'refused' : 'unknown', refusal);
}

/** For a transaction that a node has accepted. */
export async function awaitConfirmation(
  entry: JournalEntry,
  mayHaveArrived: boolean,
): Promise<void> {
  try {
    await networkOf(entry).waitForConfirmation(entry.transactionId, CONFIRMATION_ROUNDS);
    await noteStatus(entry, 'confirmed');
  } catch (error) {
    if (!(error instanceof SubmissionError))
      return console.warn('Transaction submitted but confirmation wait failed:', error);
    // The node has dropped it
    const refusal = refusalOf(error);
    const mayBeElsewhere = mayHaveArrived || isLeaseTaken(refusal);
    await noteStatus(entry, mayBeElsewhere ? 'unknown' : 'refused', refusal);
  }
}

const refusalOf = (error: Error) => nodeMessageOf(getCauseChain(error).at(-1)!);
