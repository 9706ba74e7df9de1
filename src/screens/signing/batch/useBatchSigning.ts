import { useEffect, useState } from 'react';

import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { useCloseScreen } from '@/components/shell/useCloseScreen';
import { useTransactionAuthController } from '@/components/signing/transaction/useTransactionAuthController';
import { showDialog } from '@/platform/dialogs/dialogs';
import {
  clearNavigationCallbacks,
  getNavigationCallbacks,
} from '@/services/authorisation/navigationCallbacks';
import { explainFailure } from '@/services/transactions/explainFailure';
import type { SigningRequest, SigningResult } from '@/services/transactions/types';
import { toError } from '@/utils/errors/errorCauses';
import type { UniversalTransactionSigningRouteParams } from '@/navigation/routes';

/** Signs or rejects a reviewed batch, and reports the result to the screen or service that opened it. */
export function useBatchSigning(params: UniversalTransactionSigningRouteParams) {
  const { callbackId } = params;
  const leave = useCloseScreen();
  const controller = useTransactionAuthController();
  const [callbacks] = useState(() => ({ ...params, ...getNavigationCallbacks(callbackId) }));
  const [request, setRequest] = useState<SigningRequest | null>(null);
  const { isBusy: isOpenerBusy, run } = useOneAtATime();

  useEffect(() => () => clearNavigationCallbacks(callbackId), [callbackId]);

  /** Ignored while an earlier call is running: the opener may submit the transactions, which must only happen once. */
  const notifyOpener = (notify: () => Promise<void> | void) =>
    run(async () => {
      try {
        await notify();
      } catch (error) {
        showDialog('Error', explainFailure(toError(error)));
      }
    });

  return {
    controller,
    request,
    isOpenerBusy,
    sign: (next: SigningRequest) => run(() => setRequest(next)),
    reject() {
      void notifyOpener(() => (callbacks.onReject ? callbacks.onReject(leave) : leave()));
    },
    handleComplete(success: boolean, outcome: SigningResult) {
      setRequest(null);
      if (success) void notifyOpener(() => callbacks.onSuccess?.(outcome, leave));
      else {
        const reason = outcome.error && explainFailure(outcome.error);
        showDialog('Error', reason || 'Failed to sign transactions');
      }
    },
    handleCancel: () => setRequest(null),
  };
}
