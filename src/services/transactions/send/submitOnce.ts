import { bytesToBase64, decodeSignedTransaction } from 'algosdk';

import { assertCurrent, SigningCancelledError } from '@/services/transactions/cancellation';
import { readPayer } from '@/services/transactions/refusals';
import type { SigningCallbacks } from '@/services/transactions/types';
import type { ConfirmationStatus } from './confirmationStatus';
import { journal, type JournalEntry } from './journal';
import { isLeaseTaken } from './lease';
import { findLeaseHolder, type LeaseHolder } from './leaseHolder';
import { type SendOutcome, wasSent } from './outcome';
import { joinInFlight, type OnSubmit, unknown } from './inFlight';
import {
  awaitConfirmation,
  EXPIRED,
  lookUp,
  type Submission,
  submitWithRetries,
  type Verdict,
} from './submitting';
import { reloadBalancesSoon } from './transactionHooks';

export interface Submitting extends Submission, Pick<JournalEntry, 'key' | 'address' | 'summary'> {
  callbacks?: SigningCallbacks;
  /** Whose balances change, besides the sender's. */
  parties?: string[];
  /** Called once per transaction that was sent, whether or not anybody still waits for it. */
  onSent?: (transactionId: string) => Promise<void>;
}

/**
 * The one way onto a chain. One request is one payment until a person knows that it went through or wants another
 * one: asked again before that, the earlier transaction is brought to its end and `sign` is never called.
 *
 * Fails only when nothing was submitted; from then on every ending is an outcome.
 */
export function submitOnce(
  passage: Submitting,
  sign: () => Promise<Uint8Array[]>,
): Promise<SendOutcome> {
  return joinInFlight(passage, async (onSubmit) => {
    const earlier = await findUnsettled(passage);
    if (earlier && earlier.fate !== 'expired') return finish(earlier, passage, onSubmit);
    if (earlier) await journal.remove(earlier.entry.transactionId);
    return submitNew(passage, await sign(), onSubmit);
  });
}

/** Brings the request's earlier transaction to its end, if there is one, and makes no new one. */
export const finishOnly = (passage: Submitting): Promise<SendOutcome | undefined> =>
  joinInFlight(passage, async (onSubmit) => {
    const earlier = await findUnsettled(passage);
    return earlier && finish(earlier, passage, onSubmit);
  });

/** Finds out what became of the request's earlier transaction, if there is one, and submits nothing. */
export const lookUpOnly = (passage: Submitting): Promise<SendOutcome | undefined> =>
  joinInFlight(passage, async (onSubmit) => {
    const earlier = await findUnsettled(passage);
    if (!earlier) return undefined;
    const { entry, fate } = earlier;
    if (fate === undefined || fate === 'open') return unknown(entry);
    return finish(earlier, passage, onSubmit);
  });

interface Earlier {
  entry: JournalEntry;
  fate?: ConfirmationStatus;
}

async function findUnsettled({ network, ...wish }: Submitting): Promise<Earlier | undefined> {
  const entry = await journal.findUnsettled(wish);
  if (!entry) return undefined;
  return { entry, fate: entry.state === 'confirmed' ? entry.state : await lookUp(entry, network) };
}

async function finish(
  { entry, fate }: Earlier,
  passage: Submitting,
  onSubmit: OnSubmit,
): Promise<SendOutcome> {
  const { callbacks } = passage;
  let verdict: Verdict;
  if (fate === 'confirmed') verdict = fate;
  else if (fate === 'expired') verdict = EXPIRED;
  else {
    assertCurrent(callbacks);
    callbacks?.onNetworkSubmit?.();
    onSubmit({ entry, isEarlier: true });
    verdict = await (fate === 'pending' ? awaitConfirmation : submitWithRetries)(
      entry,
      passage,
      true,
    );
  }
  const outcome = await settle(entry, verdict, passage);
  // Also when it got through only now: nobody can tell, and it is the earlier request's either way
  return wasSent(outcome) ? { ...outcome, status: 'sentEarlier', sentAt: entry.sentAt } : outcome;
}

async function submitNew(
  passage: Submitting,
  signed: Uint8Array[],
  onSubmit: OnSubmit,
): Promise<SendOutcome> {
  const { key, address, summary, callbacks } = passage;
  const members = signed.map((bytes) => decodeSignedTransaction(bytes).txn);
  const [first] = members;
  if (!first) throw new Error('No transaction to send');
  const transactionId = first.txID();
  // Two payments that are alike to the last byte are one, and the second must not pass for sent
  const twin = await journal.findById(transactionId);
  if (twin)
    return finish({ entry: twin, fate: await lookUp(twin, passage.network) }, passage, onSubmit);

  await callbacks?.onTransactionId?.(transactionId);
  const entry: JournalEntry = {
    key,
    address,
    summary,
    transactionId,
    signed: signed.map(bytesToBase64),
    sentAt: Date.now(),
    state: 'submitted',
    turn: await journal.turnOf(passage),
    // Who waits for no confirmation knows enough once they have heard that it was sent
    ...(passage.awaitsConfirmation === false && { isRepeated: true }),
  };
  await journal.add(entry);
  if (callbacks?.signal?.aborted) {
    await journal.remove(transactionId);
    throw new SigningCancelledError();
  }
  callbacks?.onNetworkSubmit?.(); // from here on it can't be taken back
  onSubmit({ entry, isEarlier: false });
  let verdict = await submitWithRetries(entry, passage, false);
  const leased = members.find(({ lease }) => lease);
  if (leased && typeof verdict === 'object' && isLeaseTaken(verdict.refusal)) {
    // Phones repeat a request whose connection broke, and nodes look at leases first: it may be in its own way
    const fate = await lookUp(entry, passage.network);
    if (fate === 'confirmed') verdict = fate;
    else if (fate === 'pending') verdict = await awaitConfirmation(entry, passage, true);
    else if (!fate) verdict = 'unknown';
    else {
      const holder = await findLeaseHolder(leased, passage.network);
      if (holder) return tellOfEqual(entry, holder);
    }
  }
  const outcome = await settle(entry, verdict, passage);
  if (outcome.status === 'sent') callbacks?.onNetworkConfirmed?.(transactionId);
  return outcome;
}

/** The chain has one already, from another phone with the same keys or from a node that kept what it refused. */
async function tellOfEqual(entry: JournalEntry, holder: LeaseHolder): Promise<SendOutcome> {
  const { signed, ...known } = holder;
  await journal.remove(entry.transactionId);
  await journal.add({
    ...entry,
    transactionId: known.transactionId,
    sentAt: known.sentAt,
    signed: signed ? [bytesToBase64(signed)] : entry.signed,
    state: known.isConfirmed ? 'confirmed' : 'taken',
  });
  return { ...known, ...(entry.summary && { summary: entry.summary }), status: 'sentEarlier' };
}

async function settle(
  entry: JournalEntry,
  verdict: Verdict,
  passage: Submitting,
): Promise<SendOutcome> {
  const { transactionId, summary, address } = entry;
  const known = { transactionId, ...(summary && { summary }) };
  if (verdict === 'unknown') return unknown(entry);
  if (typeof verdict === 'object') {
    await journal.remove(transactionId);
    const payer = await readPayer(passage.network, address, verdict.refusal);
    return { ...known, status: 'refused', reason: verdict.refusal, payer };
  }
  await journal.advance(transactionId, verdict);
  if (entry.state === 'submitted')
    await passage
      .onSent?.(transactionId)
      .catch((error) => console.warn('[TransactionService] Failed after sending:', error));
  reloadBalancesSoon(address, ...(passage.parties ?? []));
  return { ...known, status: 'sent', isConfirmed: verdict === 'confirmed' };
}
