import { type DialogButton, showDialog } from '@/platform/dialogs/dialogs';
import { type explainRefusal } from '@/services/transactions/refusals';
import {
  acknowledgeOutcome,
  noteShownOutcome,
  sendAnother,
} from '@/services/transactions/send/journal';
import { describeOutcome, type SendOutcome } from '@/services/transactions/send/outcome';
import { isUserPresent } from './useOutcomeSeen';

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
  /** Adds the button "Send Again" if the same request was sent earlier, to repeat it on purpose. */
  onSendAgain?: () => void;
}

/**
 * Shows the outcome of a submission. It counts as read when a button is pressed, which is impossible while the app is
 * locked.
 */
export function showOutcome(outcome: SendOutcome, dialog: OutcomeDialog = {}): void {
  const { onClose, onRetry, onSendAgain } = dialog;
  const { status, transactionId } = outcome;
  const { title, message } = dialogTexts(outcome, dialog);
  const button = (text: string, then?: () => void, record = acknowledgeOutcome): DialogButton => ({
    text,
    onPress() {
      void record(outcome);
      then?.();
    },
  });
  const buttons = [button('OK', onClose)];
  if (status === 'unknown' && onRetry) buttons.push(button('Try Again', onRetry));
  if (status === 'sentEarlier' && onSendAgain)
    buttons.unshift(button('Send Again', onSendAgain, sendAnother));
  const showsId = status === 'unknown' || status === 'sentEarlier';
  const shortId = `${transactionId.slice(0, 8)}...${transactionId.slice(-8)}`;
  showDialog(title, showsId ? `${message}\n\nTransaction ID: ${shortId}` : message, buttons);
  if (isUserPresent()) void noteShownOutcome(outcome);
}

function dialogTexts(outcome: SendOutcome, dialog: OutcomeDialog) {
  const { subject = 'transaction', success, failureTitle, explain } = dialog;
  const { needsConfirmation, onSendAgain } = dialog;
  if (outcome.status === 'refused' && failureTitle)
    return { ...describeOutcome(outcome, subject, explain), title: failureTitle };
  if (outcome.status !== 'sent') return describeOutcome(outcome, subject, explain, !!onSendAgain);
  if (outcome.isConfirmed || !needsConfirmation)
    return success ?? describeOutcome(outcome, subject);
  return {
    title: 'Not Confirmed Yet',
    message: `The network has taken your ${subject}, but has not confirmed it yet. Look again in a while.`,
  };
}
