import { type DialogButton, showDialog } from '@/platform/dialogs/dialogs';
import { type explainRefusal } from '@/services/transactions/refusals';
import { describeOutcome, type SendOutcome } from '@/services/transactions/send/outcome';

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
  onClose?: () => void;
  /** Adds the button "Try Again" if the outcome is unknown. */
  onRetry?: () => void;
}

export function showOutcome(outcome: SendOutcome, dialog: OutcomeDialog = {}): void {
  const { onClose, onRetry } = dialog;
  const { status, transactionId } = outcome;
  const { title, message } = dialogTexts(outcome, dialog);
  const buttons: DialogButton[] = [{ text: 'OK', onPress: onClose }];
  if (status === 'unknown' && onRetry) buttons.push({ text: 'Try Again', onPress: onRetry });
  const showsId = status === 'unknown' || status === 'sentEarlier';
  const shortId = `${transactionId.slice(0, 8)}...${transactionId.slice(-8)}`;
  showDialog(title, showsId ? `${message}\n\nTransaction ID: ${shortId}` : message, buttons);
}

function dialogTexts(outcome: SendOutcome, dialog: OutcomeDialog) {
  const { subject = 'transaction', success, failureTitle, explain, needsConfirmation } = dialog;
  if (outcome.status === 'refused' && failureTitle)
    return { ...describeOutcome(outcome, subject, explain), title: failureTitle };
  if (outcome.status !== 'sent') return describeOutcome(outcome, subject, explain);
  if (outcome.isConfirmed || !needsConfirmation)
    return success ?? describeOutcome(outcome, subject);
  return {
    title: 'Not Confirmed Yet',
    message: `The network has taken your ${subject}, but has not confirmed it yet. Look again in a while.`,
  };
}
