import { useCallback, useEffect, useEffectEvent, useSyncExternalStore } from 'react';

import { usePinEntry } from '@/components/pin/usePinEntry';
import { SigningCancelledError } from '@/services/transactions/cancellation';
import type { TransactionAuthController } from '@/services/authorisation/TransactionAuthController';
import { WrongResponseError } from '@/services/signer/protocol';
import type { SigningRequest, SigningResult } from '@/services/transactions/types';

export interface SigningFlowProps {
  controller: TransactionAuthController;
  /** The flow starts with the request that is there when the modal opens. */
  request: SigningRequest | null;
  /** Called once per flow; the opener then hides the modal, and shows the payload's `outcome` if it has one. */
  onComplete: (success: boolean, payload: SigningResult) => void;
  /** The user closed the modal, and this flow has sent nothing. The opener then hides it. */
  onCancel: () => void;
}

/** One showing of the modal, whose outcome the opener hears once. */
export function useSigningFlow(props: SigningFlowProps) {
  const { controller, request } = props;
  const state = useSyncExternalStore(
    useCallback((listener) => controller.subscribe(listener), [controller]),
    () => controller.getState(),
  );
  const { state: phase, error, result } = state;
  const hasRequest = request !== null;
  /** What the user decided stays on screen until it is closed; any other failure goes to the opener. */
  const isRejected = phase === 'error' && error instanceof SigningCancelledError;
  /** Told here too, where the user still holds both phones. The opener hears of it when it is closed. */
  const isWrongCode = phase === 'error' && error instanceof WrongResponseError;

  const start = useEffectEvent(() => {
    if (request) void controller.initializeSigningFlow(request);
  });
  useEffect(() => {
    if (!hasRequest) return;
    start();
    return () => controller.resetAfterDismiss();
  }, [hasRequest, controller]);

  const report = useEffectEvent(() => {
    if (phase === 'completed' && result) props.onComplete(true, result);
    if (phase !== 'error' || isRejected || isWrongCode) return;
    props.onComplete(false, {
      ...result,
      success: false,
      error: error ?? new Error('Transaction failed'),
    });
    controller.resetAfterDismiss();
  });
  useEffect(() => report(), [phase]);

  const entry = usePinEntry({
    check: (pin) => controller.authenticateWithPin(pin),
    recognise: state.requiresBiometric ? () => controller.authenticateWithBiometrics() : undefined,
  });

  return {
    state,
    isRejected,
    isWrongCode,
    entry,
    /** Does nothing once the transaction is on its way. */
    cancel() {
      if (!controller.cancel()) return;
      if (isWrongCode) props.onComplete(false, { success: false, error });
      else props.onCancel();
    },
  };
}
