import type { TransactionAuthState } from '@/services/authorisation/authState';
import type { LedgerSigningCallbacks, SigningStep } from '@/services/secure/ledgerSigning';

/** Updates the state according to what the user has to do: prepare the Ledger, then approve each transaction on it. */
export function createLedgerCallbacks(
  update: (changes: Partial<TransactionAuthState>) => void,
): LedgerSigningCallbacks {
  const show = ({ index, total }: SigningStep, message: string) =>
    update({ signingProgress: { currentStep: index, totalSteps: total, message } });
  return {
    onLedgerStage: ({ status, text = null, device = null }) =>
      update({
        state: 'authenticating',
        ledgerStatus: status,
        ledgerError: text,
        ledgerDevice: device,
        result: null, // of the last attempt
      }),
    onLedgerPrompt(step, ledgerFields) {
      const waiting = { state: 'signing', ledgerStatus: 'waiting_confirmation' } as const;
      update({ ...waiting, ledgerError: null, ledgerFields });
      show(step, `Confirm transaction ${step.index} of ${step.total} on your Ledger device`);
    },
    onLedgerSigned: (step) => show(step, `Transaction ${step.index} of ${step.total} signed`),
  };
}
