import { useCallback, useEffect, useEffectEvent, useRef, useSyncExternalStore } from 'react';

import { usePunctualPause } from '@/components/pin/usePinAttempts';
import { SigningCancelledError } from '@/services/transactions/cancellation';
import type { TransactionAuthController } from '@/services/authorisation/TransactionAuthController';
import { WrongResponseError } from '@/services/signer/protocol';
import type { SigningRequest, SigningResult } from '@/services/transactions/types';
import { useIsLocked } from '@/stores/auth/lockState';

export interface SigningFlowProps {
  visible: boolean;
  controller: TransactionAuthController;
  /** The flow starts with the request that is there when the modal opens. */
  request: SigningRequest | null;
  /** Called once per flow; the opener then hides the modal, and shows the payload's `outcome` if it has one. */
  onComplete: (success: boolean, payload: SigningResult) => void;
  /** The user closed the modal, and this flow has sent nothing. The opener then hides it. */
  onCancel: () => void;
}

/** One flow from the opening of the modal until it is hidden, whose outcome the opener hears once. */
export function useSigningFlow(props: SigningFlowProps) {
  const { visible, controller, request } = props;
  const state = useSyncExternalStore(
    useCallback((listener) => controller.subscribe(listener), [controller]),
    () => controller.getState(),
  );
  usePunctualPause();
  const { state: phase, error, result } = state;
  const isOpen = visible && request !== null;
  /** What the user decided stays on screen until it is closed; any other failure goes to the opener. */
  const isRejected = phase === 'error' && error instanceof SigningCancelledError;
  /** Told here too, where the user still holds both phones. The opener hears of it when it is closed. */
  const isWrongCode = phase === 'error' && error instanceof WrongResponseError;

  const wasOffered = useRef(false);
  const start = useEffectEvent(() => {
    wasOffered.current = false;
    if (request) void controller.initializeSigningFlow(request);
  });
  useEffect(() => {
    if (!isOpen) return;
    start();
    return () => controller.resetAfterDismiss();
  }, [isOpen, controller]);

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

  const askForBiometrics = () =>
    controller
      .authenticateWithBiometrics()
      .catch((failure) => console.error('Biometric authentication error:', failure));
  const offerBiometrics = useEffectEvent(() => {
    if (wasOffered.current) return;
    wasOffered.current = true;
    void askForBiometrics();
  });
  // Behind the lock, a face that means to unlock the app would sign
  const isLocked = useIsLocked();
  const canOffer = isOpen && !isLocked && phase === 'authenticating' && state.biometricAvailable;
  useEffect(() => {
    if (canOffer) offerBiometrics();
  }, [canOffer]);

  return {
    state,
    isRejected,
    isWrongCode,
    askForBiometrics,
    /** Does nothing once the transaction is on its way. */
    cancel() {
      if (!controller.cancel()) return;
      if (isWrongCode) props.onComplete(false, { success: false, error });
      else props.onCancel();
    },
  };
}
