import { type DialogButton, showDialog } from '@/platform/dialogs/dialogs';
import { type explainRefusal } from '@/services/transactions/refusals';
import { finishTransaction } from '@/services/transactions/send/finishTransaction';
import {
  describeOutcome,
  isFulfilled,
  type SendOutcome,
} from '@/services/transactions/send/outcome';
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
  const { status, transactionId } = outcome;
  const { title, message } = dialogTexts(outcome, dialog);
  const close = { text: 'OK', onPress: isFulfilled(outcome) ? onSent : undefined };
  const finish = () => void finishAndWait(outcome).then(onFinished);
  const buttons: DialogButton[] =
    status === 'unknown'
      ? [close, { text: 'Try Again', onPress: finish }]
      : status === 'unfinished'
        ? [
            { text: 'Cancel', style: 'cancel' },
            { text: 'Finish It', onPress: finish },
          ]
        : [close];
  const showsId = status === 'unknown' || status === 'unfinished' || status === 'sentEarlier';
  const shortId = `${transactionId.slice(0, 8)}...${transactionId.slice(-8)}`;
  showDialog(title, showsId ? `${message}\n\nTransaction ID: ${shortId}` : message, buttons);
}

/** Finishes a transaction whose outcome is unclear, without a PIN, while a card covers the screen. */
export function finishAndWait(unclear: SendOutcome): Promise<SendOutcome> {
  const texts = { title: 'Finishing', message: 'Finding out what has become of it.' };
  return whileWaiting(texts, (signal) => finishTransaction(unclear, signal));
}

function dialogTexts(outcome: SendOutcome, dialog: OutcomeDialog) {
  const { subject = 'transaction', success, failureTitle, explain, needsConfirmation } = dialog;
  if (outcome.status === 'refused' && failureTitle)
    return { ...describeOutcome(outcome, subject, explain), title: failureTitle };
  if (outcome.status !== 'sent') return describeOutcome(outcome, subject, explain);
  // After an earlier transaction was finished, something else may have followed it, so its effect isn't certain
  if (outcome.sentAt !== undefined) return describeOutcome(outcome, subject);
  if (outcome.isConfirmed || !needsConfirmation)
    return success ?? describeOutcome(outcome, subject);
  return {
    title: 'Not Confirmed Yet',
    message: `The network has taken your ${subject}, but has not confirmed it yet. Look again in a while.`,
  };
}
