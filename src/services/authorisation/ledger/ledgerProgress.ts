import type { TransactionAuthState } from '@/services/authorisation/authState';
import type { LedgerSigningWatch, SigningStep } from '@/services/secure/ledgerSigning';

/** Shows what a Ledger's user has to do: first to make it ready, then to approve one transaction after another. */
export function ledgerProgress(
  update: (changes: Partial<TransactionAuthState>) => void,
): LedgerSigningWatch {
  const show = ({ index, total }: SigningStep, message: string) =>
    update({ signingProgress: { currentStep: index, totalSteps: total, message } });
  return {
    onLedgerStage: ({ status, text = null, device = null }) =>
      update({
        state: 'authenticating',
        ledgerStatus: status,
        ledgerError: text,
        ledgerDevice: device,
      }),
    onLedgerPrompt(step) {
      update({ state: 'signing', ledgerStatus: 'waiting_confirmation', ledgerError: null });
      show(step, `Confirm transaction ${step.index} of ${step.total} on your Ledger device`);
    },
    onLedgerSigned: (step) => show(step, `Transaction ${step.index} of ${step.total} signed`),
  };
}
