import { type DialogButton, showDialog } from '@/platform/dialogs/dialogs';
import { type explainRefusal } from '@/services/transactions/refusals';
import { acknowledgeOutcome, sendAnother } from '@/services/transactions/send/journal';
import { describeOutcome, type SendOutcome } from '@/services/transactions/send/outcome';

interface OutcomeDialog {
  /** What was sent, in lower case: "swap", "claim". */
  subject?: string;
  /** In place of the usual words for "sent". */
  success?: { title: string; message: string };
  /** In place of the usual title for "refused". */
  failureTitle?: string;
  /** In place of the usual meaning of a node's refusal. */
  explain?: typeof explainRefusal;
  /** The success tells of something that has happened only once the network has confirmed it. */
  needsConfirmation?: boolean;
  onClose?: () => void;
  /** Offers "Try Again" when the outcome is not known. */
  onRetry?: () => void;
  /** Offers "Send Again" after "sent earlier": a second one, on purpose. */
  onSendAgain?: () => void;
}

/** Tells how a submission ended. It counts as seen with the press of a button, which no locked app takes. */
export function showOutcome(outcome: SendOutcome, dialog: OutcomeDialog = {}): void {
  const { onClose, onRetry, onSendAgain } = dialog;
  const { status, transactionId } = outcome;
  const { title, message } = wordsFor(outcome, dialog);
  const button = (text: string, next?: () => void, note = acknowledgeOutcome): DialogButton => ({
    text,
    onPress() {
      void note(outcome);
      next?.();
    },
  });
  const buttons = [button('OK', onClose)];
  if (status === 'unknown' && onRetry) buttons.push(button('Try Again', onRetry));
  if (status === 'sentEarlier' && onSendAgain)
    buttons.unshift(button('Send Again', onSendAgain, sendAnother));
  const namesId = status === 'unknown' || status === 'sentEarlier';
  const shortId = `${transactionId.slice(0, 8)}...${transactionId.slice(-8)}`;
  showDialog(title, namesId ? `${message}\n\nTransaction ID: ${shortId}` : message, buttons);
}

function wordsFor(outcome: SendOutcome, dialog: OutcomeDialog) {
  const { subject = 'transaction', success, failureTitle, explain, needsConfirmation } = dialog;
  if (outcome.status === 'refused' && failureTitle)
    return { ...describeOutcome(outcome, subject, explain), title: failureTitle };
  if (outcome.status !== 'sent') return describeOutcome(outcome, subject);
  if (outcome.isConfirmed || !needsConfirmation)
    return success ?? describeOutcome(outcome, subject);
  return {
    title: 'Not Confirmed Yet',
    message: `The network has taken your ${subject}, but has not confirmed it yet. Look again in a while.`,
  };
}
