import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { useSecretScreen } from '@/components/hooks/useSecretScreen';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { AuthenticationRequiredError } from '@/services/model/errors';
import type { AccountRecord, RemoteSignerAccountRecord } from '@/services/model/types';
import { exportKey } from '@/services/secure/keyExport';
import { describeMissingKey } from '@/services/secure/signers';
import { checkKeyConfirmation } from '@/services/signer/proofs/keyTransfer';
import { canAskForBiometrics } from '@/services/keyStore/biometrics';
import { yieldToEventLoop } from '@/utils/async/processInChunks';
import { findCause, toError } from '@/utils/errors/errorCauses';

/** `code` contains the key, and is kept only in the steps that can show it again. */
type Step =
  | { phase: 'disclaimer'; asksForPin?: boolean }
  | { phase: 'generating' | 'verifying' | 'converting' }
  | { phase: 'displaying_qr' | 'scanning_response'; code: string }
  | { phase: 'confirm_deletion'; signerDeviceId: string }
  | { phase: 'success'; converted: RemoteSignerAccountRecord }
  | { phase: 'error'; error: string };

const SUCCESS_DURATION_MS = 1500;

/** Transfers a key to a signer phone. It is removed here only after the signer has signed a confirmation with it. */
export function useKeyTransfer(
  account: AccountRecord,
  onSuccess: (converted: RemoteSignerAccountRecord) => void,
) {
  const [step, goTo] = useState<Step>({ phase: 'disclaimer' });
  const fail = (error: string) => goTo({ phase: 'error', error });

  const releaseCount = useRef(0);
  const canShowSecret = useSecretScreen(() => {
    releaseCount.current += 1;
    if (step.phase === 'generating' || 'code' in step) goTo({ phase: 'disclaimer' });
  });

  const finish = useEffectEvent(onSuccess);
  useEffect(() => {
    if (step.phase !== 'success') return;
    const timer = setTimeout(() => finish(step.converted), SUCCESS_DURATION_MS);
    return () => clearTimeout(timer);
  }, [step]);

  async function release(pin?: string): Promise<void> {
    goTo({ phase: 'generating' });
    const release = ++releaseCount.current;
    try {
      const code = await exportKey(account, pin);
      if (release === releaseCount.current) goTo({ phase: 'displaying_qr', code });
    } catch (error) {
      if (release !== releaseCount.current) return;
      fail(
        findCause(error, AuthenticationRequiredError)
          ? 'Authentication required to access private key. Please try again.'
          : toError(error).message || 'Failed to prepare transfer',
      );
    }
  }

  return {
    canShowSecret,
    step,
    goTo,
    fail,
    release,
    async begin() {
      const missing = await describeMissingKey(account);
      if (missing) fail(missing);
      else if (await canAskForBiometrics()) await release();
      else goTo({ phase: 'disclaimer', asksForPin: true });
    },
    async verify(text: string) {
      goTo({ phase: 'verifying' });
      await yieldToEventLoop();
      try {
        checkKeyConfirmation(text, account.address);
        goTo({ phase: 'confirm_deletion', signerDeviceId: `airgap-${Date.now()}` });
      } catch (error) {
        fail(toError(error).message || 'Failed to verify signature');
      }
    },
    async removeKey(signerDeviceId: string) {
      goTo({ phase: 'converting' });
      try {
        const { convertStandardToRemoteSigner } = MultiAccountWalletService;
        const converted = await convertStandardToRemoteSigner(account.id, signerDeviceId);
        goTo({ phase: 'success', converted });
      } catch (error) {
        fail(toError(error).message || 'Failed to convert account');
      }
    },
  };
}
