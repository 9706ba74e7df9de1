import { MESSAGE_FEE_MICRO, MESSAGING_NETWORK } from '@/services/model/messagingConstants';
import { NetworkService } from '@/services/network/NetworkService';
import { transferOf } from '@/services/transactions/requests';
import { finishTransaction } from '@/services/transactions/send/finishTransaction';
import { hasFailed, isUnclear, type SendOutcome } from '@/services/transactions/send/tell/outcome';
import { describeOutcome } from '@/services/transactions/send/tell/outcomeTexts';
import { readStatus } from '@/services/transactions/send/lookUp/readStatus';
import { sendOnce } from '@/services/transactions/send/sendOnce';
import type { SendAttempt } from './types';

export class NoteFailure extends Error {
  constructor(
    message: string,
    /** What is known of its payment. */
    readonly status: SendOutcome['status'],
  ) {
    super(message);
  }

  /** The network may have it, and nobody has refused it. */
  get isUnclear(): boolean {
    return this.status === 'unknown' || this.status === 'pending';
  }
}

interface Note {
  from: string;
  to: string;
  note: string;
  /** The transaction whose note this one replaces: after another one, an equal note is sent again. */
  replaces?: string;
}

type Payment = Pick<SendAttempt, 'txId' | 'lastValid'>;

/**
 * Sends the note with a payment of 0 and returns the transaction id once it is confirmed. If an equal one is unclear, that one
 * is finished instead. Awaits `onSigned` before anything is sent.
 */
export async function sendNote(
  { from, to, note, replaces }: Note,
  pin?: string,
  onSigned?: (payment: Payment) => Promise<void>,
): Promise<string> {
  const payment = transferOf({
    from,
    to,
    note,
    amount: 0n,
    assetType: 'zun',
    networkId: MESSAGING_NETWORK,
    maxCost: BigInt(MESSAGE_FEE_MICRO),
  });
  const onTransactionId = (txId: string, lastValid: number) => onSigned?.({ txId, lastValid });
  const outcome = await sendOnce(
    { ...payment, content: replaces },
    { address: from, pin, callbacks: { onTransactionId } },
  );
  return confirmedId(
    outcome.isEarlier && isUnclear(outcome)
      ? await finishTransaction(outcome.transactionId)
      : outcome,
  );
}

/**
 * Finishes the payment of an earlier attempt as long as it may arrive, so that no second one is made. Returns its id once it is
 * confirmed, and undefined if it has expired and the user already knows that the message failed.
 */
export async function finishAttempt(attempt: SendAttempt): Promise<string | undefined> {
  const { txId, isRefused } = attempt;
  const status = await readAttempt(attempt);
  if (status === 'confirmed') return txId;
  if (status !== 'expired') return confirmedId(await finishTransaction(txId));
  if (isRefused) return undefined;
  // It isn't sent without a word hours after it was written
  throw new NoteFailure('It expired before the network confirmed it.', 'expired');
}

/** What has become of an attempt's payment. Rejects if that can't be found out. */
export const readAttempt = ({ txId, lastValid = 0 }: SendAttempt) =>
  readStatus(txId, BigInt(lastValid), NetworkService.getInstance(MESSAGING_NETWORK));

function confirmedId(outcome: SendOutcome): string {
  const { status, transactionId } = outcome;
  if (status === 'confirmed') return transactionId;
  const message = hasFailed(outcome)
    ? describeOutcome(outcome, 'message').message
    : 'The network has not confirmed it yet. Try again: it cannot be sent twice.';
  throw new NoteFailure(message, status);
}
