import { base64ToBytes } from 'algosdk';

import { SubmissionError } from '@/services/network/node/SubmissionError';
import { getCauseChain, toError } from '@/utils/errors/errorCauses';
import { wait } from '@/utils/async/wait';
import { nodeMessageOf } from './explainFailure';
import type { JournalEntry } from './journal';
import { isLeaseTaken } from './lease';
import { lookUp, networkOf } from './lookUp';
import { noteState } from './noteState';

const FIRST_RETRY_DELAY_MS = 500;
const CONFIRMATION_ROUNDS = 10;
const LOOKUPS = 4;
const LOOKUP_DELAY_MS = 1_500;

export interface SubmitOptions {
  attempts?: number;
  /** False if it is enough that a node has accepted the transaction. */
  awaitsConfirmation?: boolean;
}

/**
 * "taken": accepted by a node, but not known to be confirmed. "expired" and a refusal are final. `other` was sent
 * instead, from another phone.
 */
export type SubmitResult =
  'confirmed' | 'taken' | 'expired' | 'unknown' | { refusal: string } | { other: JournalEntry };

/**
 * Submits the transactions of a journal entry, and waits for their confirmation.
 *
 * A refusal is only final if nothing can have arrived: once a node may have received them (`mayHaveArrived`), it may come
 * from a gateway, or from another node behind the same URL. And phones repeat a request by themselves if its connection
 * breaks, so the node may have accepted these very transactions before, and refuse them because their lease is taken or its
 * fee has risen. So each refusal is followed by a look-up, and with a taken lease they only fail by expiring.
 */
export async function handIn(
  entry: JournalEntry,
  { attempts = 3, awaitsConfirmation }: SubmitOptions = {},
  mayHaveArrived = false,
): Promise<SubmitResult> {
  const network = networkOf(entry);
  const signed = entry.signed.map(base64ToBytes);
  for (let attempt = 1; ; attempt++) {
    const failure = await network.sendRawTransaction(signed).then(() => undefined, toError);
    if (!failure) {
      await noteState(entry, 'taken');
      return awaitsConfirmation === false ? 'taken' : awaitConfirmation(entry, mayHaveArrived);
    }
    mayHaveArrived ||= !(failure instanceof SubmissionError && failure.code === 'refused');
    if (attempt < attempts) {
      await wait(FIRST_RETRY_DELAY_MS * 2 ** (attempt - 1));
      continue;
    }
    const refusal = refusalReason(failure);
    mayHaveArrived ||= isLeaseTaken(refusal);
    const found = await lookUpUntilFound(entry, isLeaseTaken(refusal) ? LOOKUPS : 1);
    if (found !== 'unknown' || mayHaveArrived) return found;
    await noteState(entry, 'failed', refusal);
    return { refusal };
  }
}

/** Looks several times if a transaction must exist, as the indexer knows a confirmed one only a moment later. */
async function lookUpUntilFound(entry: JournalEntry, lookups: number): Promise<SubmitResult> {
  const found = await lookUp(entry);
  if (found.entry !== entry) return { other: found.entry };
  if (found.status === 'pending') return awaitConfirmation(entry, true);
  if (found.status === 'confirmed' || found.status === 'expired') return found.status;
  if (lookups === 1) return 'unknown';
  await wait(LOOKUP_DELAY_MS);
  return lookUpUntilFound(entry, lookups - 1);
}

/**
 * For transactions that a node has accepted. `mayBeElsewhere`: another node may have them too, so a rejection by this
 * node isn't final.
 */
export async function awaitConfirmation(
  entry: JournalEntry,
  mayBeElsewhere: boolean,
): Promise<SubmitResult> {
  try {
    await networkOf(entry).waitForConfirmation(entry.transactionId, CONFIRMATION_ROUNDS);
    await noteState(entry, 'confirmed');
    return 'confirmed';
  } catch (error) {
    if (!(error instanceof SubmissionError)) {
      console.warn('Transaction submitted but confirmation wait failed:', error);
      return 'taken';
    }
    if (mayBeElsewhere) return 'unknown';
    const refusal = refusalReason(error);
    await noteState(entry, 'failed', refusal);
    return { refusal };
  }
}

const refusalReason = (error: Error) => nodeMessageOf(getCauseChain(error).at(-1)!);
