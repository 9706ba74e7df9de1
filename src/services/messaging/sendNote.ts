import { MESSAGE_FEE_MICRO, MESSAGING_NETWORK } from '@/services/model/messagingConstants';
import { statusOf } from '@/services/network/api/failures';
import { transferOf } from '@/services/transactions/requests';
import { finishTransaction } from '@/services/transactions/send/finishTransaction';
import { hasFailed, isUnclear } from '@/services/transactions/send/outcome';
import { describeOutcome } from '@/services/transactions/send/outcomeTexts';
import { sendOnce } from '@/services/transactions/send/sendOnce';
import { lookUpNote } from './indexerNotes';
import type { SendAttempt } from './types';

export class NoteFailure extends Error {
  constructor(
    message: string,
    /** The network may still confirm it. Sending the same note again then continues the same payment. */
    readonly mayBeSent: boolean,
  ) {
    super(message);
  }
}

interface Note {
  from: string;
  to: string;
  note: string;
  /** The transaction whose note this one replaces: after another one, an equal note is sent again. */
  replaces?: string;
}

/**
 * Sends the note with a payment of 0 and returns the transaction id once it is confirmed. Each message is unique, so sending
 * the same one again finishes the same payment instead of making another.
 */
export async function sendNote(
  { from, to, note, replaces }: Note,
  pin?: string,
  onTransactionId?: (id: string) => Promise<void>,
): Promise<string> {
  const payment = transferOf({
    ...{ from, to, note, amount: 0n, assetType: 'zun', networkId: MESSAGING_NETWORK },
    maxCost: BigInt(MESSAGE_FEE_MICRO),
  });
  let outcome = await sendOnce(
    { ...payment, content: replaces },
    { address: from, pin, callbacks: { onTransactionId } },
  );
  if (outcome.isEarlier && isUnclear(outcome))
    outcome = await finishTransaction(outcome.transactionId);
  if (outcome.status === 'confirmed') return outcome.transactionId;
  if (hasFailed(outcome)) throw new NoteFailure(describeOutcome(outcome, 'message').message, false);
  const advice = 'The network has not confirmed it yet. Try again: it cannot be sent twice.';
  throw new NoteFailure(advice, true);
}

/** Longer than the transactions of the wallet are valid. */
const MAX_VALIDITY_MS = 3_600_000;

/**
 * Whether an earlier attempt was sent. Undefined while the network may still confirm it. Rejects if that can't be found
 * out.
 */
export async function wasSentEarlier({
  txId,
  sentAt = 0,
}: SendAttempt): Promise<boolean | undefined> {
  try {
    await lookUpNote(txId);
    return true;
  } catch (error) {
    if (statusOf(error) !== 404) throw error;
    return Date.now() - sentAt > MAX_VALIDITY_MS ? false : undefined;
  }
}
