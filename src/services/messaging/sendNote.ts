import { MESSAGE_FEE_MICRO, MESSAGING_NETWORK } from '@/services/model/messagingConstants';
import { statusOf } from '@/services/network/api/failures';
import { acknowledgeOutcome, journal } from '@/services/transactions/send/journal';
import { describeOutcome, wasSent } from '@/services/transactions/send/outcome';
import { TransactionService } from '@/services/transactions/TransactionService';
import { lookUpNote } from './indexerNotes';

export class NoteFailure extends Error {
  constructor(
    message: string,
    /** The network may still confirm it. Sending the same note again then continues the same payment. */
    readonly mayBeSent: boolean,
  ) {
    super(message);
  }
}

/**
 * Sends the note with a payment of 0 and returns the transaction id once it is confirmed. Until `acknowledgeNote` is
 * called, sending the same note again continues the same payment instead of making another.
 */
export async function sendNote(
  { from, to, note }: { from: string; to: string; note: string },
  pin?: string,
  onTransactionId?: (id: string) => Promise<void>,
): Promise<string> {
  const outcome = await TransactionService.sendTransaction(
    {
      from,
      to,
      note,
      amount: 0n,
      assetType: 'zun',
      networkId: MESSAGING_NETWORK,
      maxCost: BigInt(MESSAGE_FEE_MICRO),
    },
    { address: from },
    pin,
    { onTransactionId },
  );
  if (!wasSent(outcome))
    throw new NoteFailure(
      describeOutcome(outcome, 'message').message,
      outcome.status === 'unknown',
    );
  if (outcome.isConfirmed) return outcome.transactionId;
  const advice = 'The network has not confirmed it yet. Try again: it cannot be sent twice.';
  throw new NoteFailure(advice, true);
}

/** Call it once it is stored that the note was sent. */
export const acknowledgeNote = (transactionId: string) =>
  acknowledgeOutcome({ status: 'sent', isConfirmed: true, transactionId });

/**
 * Whether an earlier attempt was sent and `sendNote` would not notice, so that it would send the note twice: the
 * journal may have lost its entry or count it as finished. Rejects when that can't be found out.
 */
export async function wasAlreadySent(transactionId: string): Promise<boolean> {
  const entry = await journal.findById(transactionId);
  if (entry) return entry.state === 'seen';
  try {
    await lookUpNote(transactionId);
    return true;
  } catch (error) {
    if (statusOf(error) === 404) return false;
    throw error;
  }
}
