import { type DialogButton, showDialog } from '@/platform/dialogs/dialogs';
import { type explainRefusal } from '@/services/transactions/refusals';
import { finishTransaction } from '@/services/transactions/send/finishTransaction';
import {
  isFulfilled,
  isSent,
  isUnclear,
  type SendOutcome,
} from '@/services/transactions/send/tell/outcome';
import { describeOutcome } from '@/services/transactions/send/tell/outcomeTexts';
import { shortenId } from '@/utils/shortenId';
import { whileWaiting } from './whileWaiting';

interface OutcomeDialog {
  /** What was sent, in lower case, such as "swap" or "claim". */
  subject?: string;
  /** Replaces the usual texts for "sent". */
  success?: { title: string; message: string };
  /** Replaces the usual title for "refused". */
  failureTitle?: string;
  /** Replaces the usual explanation of a node's refusal. */
  explain?: typeof explainRefusal;
  /** Show `success` only after the network has confirmed the transaction. */
  needsConfirmation?: boolean;
  /** Called when the user closes the dialog and knows that it was sent. */
  onSent?: () => void;
  /** Gets the outcome after the user has finished an unclear transaction. By default, it is shown in the same way. */
  onFinished?: (outcome: SendOutcome) => void | Promise<void>;
}

/** Says how a request ended. If that is unclear, the user can finish the transaction. */
export function showOutcome(outcome: SendOutcome, dialog: OutcomeDialog = {}): void {
  const { onSent, onFinished = (next) => showOutcome(next, dialog) } = dialog;
  const { transactionId, isEarlier } = outcome;
  const { title, message } = dialogTexts(outcome, dialog);
  const close = { text: 'OK', onPress: isFulfilled(outcome) ? onSent : undefined };
  const finish = () => void finishAndWait(outcome).then(onFinished);
  const cancel: DialogButton = { text: 'Cancel', style: 'cancel' };
  const buttons: DialogButton[] = !isUnclear(outcome)
    ? [close]
    : isEarlier
      ? [cancel, { text: 'Finish It', onPress: finish }]
      : [close, { text: 'Try Again', onPress: finish }];
  const showsId = isUnclear(outcome) || (isEarlier && isFulfilled(outcome));
  showDialog(
    title,
    showsId ? `${message}\n\nTransaction ID: ${shortenId(transactionId)}` : message,
    buttons,
  );
}

/**
 * Finishes a transaction whose outcome is unclear, without a PIN, while a card covers the screen. Whoever has asked for a new
 * one (`isEarlier`) must not take this one for it.
 */
export async function finishAndWait({
  transactionId,
  isEarlier,
}: Pick<SendOutcome, 'transactionId' | 'isEarlier'>): Promise<SendOutcome> {
  const texts = { title: 'Finishing', message: 'Finding out what has become of it.' };
  const outcome = await whileWaiting(texts, (signal) => finishTransaction(transactionId, signal));
  return isEarlier ? { ...outcome, isEarlier } : outcome;
}

function dialogTexts(outcome: SendOutcome, dialog: OutcomeDialog) {
  const { subject = 'transaction', success, failureTitle, explain, needsConfirmation } = dialog;
  if (outcome.status === 'refused' && failureTitle)
    return { ...describeOutcome(outcome, subject, explain), title: failureTitle };
  if (!isSent(outcome)) return describeOutcome(outcome, subject, explain);
  // After an earlier transaction was finished, something else may have followed it, so its effect isn't certain
  if (outcome.sentAt !== undefined) return describeOutcome(outcome, subject);
  if (outcome.status === 'confirmed' || !needsConfirmation)
    return success ?? describeOutcome(outcome, subject);
  return {
    title: 'Not Confirmed Yet',
    message: `The network has taken your ${subject}, but has not confirmed it yet. Look again in a while.`,
  };
}
