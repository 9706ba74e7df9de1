import { useCallback, useEffect, useEffectEvent, useSyncExternalStore } from 'react';

import { usePinEntry } from '@/components/pin/usePinEntry';
import { SigningCancelledError } from '@/services/transactions/cancellation';
import type { TransactionAuthController } from '@/services/authorisation/TransactionAuthController';
import { WrongResponseError } from '@/services/signer/protocol';
import type { SigningRequest, SigningResult } from '@/services/transactions/types';

export interface SigningFlowProps {
  controller: TransactionAuthController;
  /** Read once, when the modal opens. */
  request: SigningRequest | null;
  /** Called once per flow. The caller then hides the modal and shows `payload.outcome`, if there is one. */
  onComplete: (success: boolean, payload: SigningResult) => void;
  /** Called when the user closes the modal and nothing was submitted. The caller then hides it. */
  onCancel: () => void;
}

/** Runs the signing flow while the modal is open, and reports its outcome once. */
export function useSigningFlow(props: SigningFlowProps) {
  const { controller, request } = props;
  const state = useSyncExternalStore(
    useCallback((listener) => controller.subscribe(listener), [controller]),
    () => controller.getState(),
  );
  const { state: phase, error, result } = state;
  const hasRequest = request !== null;
  /** A rejection by the user is shown until the modal is closed. Other failures are reported to the caller. */
  const isRejected = phase === 'error' && error instanceof SigningCancelledError;
  /** Shown in the modal too, while the user still holds both phones. The caller is told when it is closed. */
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
    promptBiometrics: state.requiresBiometric
      ? () => controller.authenticateWithBiometrics()
      : undefined,
  });

  return {
    state,
    isRejected,
    isWrongCode,
    entry,
    /** Does nothing after the transaction was submitted. */
    cancel() {
      if (!controller.cancel()) return;
      if (isWrongCode) props.onComplete(false, { success: false, error });
      else props.onCancel();
    },
  };
}
