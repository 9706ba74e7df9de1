import { useEffect, useState } from 'react';

import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { useLeave } from '@/components/shell/useLeave';
import { useTransactionAuthController } from '@/components/signing/transaction/useTransactionAuthController';
import { showDialog } from '@/platform/dialogs/dialogs';
import {
  clearNavigationCallbacks,
  getNavigationCallbacks,
} from '@/services/authorisation/navigationCallbacks';
import { explainFailure } from '@/services/transactions/send/explainFailure';
import type { SigningRequest, SigningResult } from '@/services/transactions/types';
import { toError } from '@/utils/errors/errorCauses';
import type { UniversalTransactionSigningRouteParams } from '@/navigation/routes';

/** Leads a reviewed batch to a signature or a refusal, and tells whoever opened the screen. */
export function useBatchSigning(params: UniversalTransactionSigningRouteParams) {
  const { callbackId } = params;
  const leave = useLeave();
  const controller = useTransactionAuthController();
  const [callbacks] = useState(() => ({ ...params, ...getNavigationCallbacks(callbackId) }));
  const [request, setRequest] = useState<SigningRequest | null>(null);
  const { isBusy: isOpenerBusy, run } = useOneAtATime();

  useEffect(() => () => clearNavigationCallbacks(callbackId), [callbackId]);

  /** The opener submits what was signed, or answers somebody, and that must happen once. */
  const tellOpener = (tell: () => Promise<void> | void) =>
    run(async () => {
      try {
        await tell();
      } catch (error) {
        showDialog('Error', explainFailure(toError(error)));
      }
    });

  return {
    controller,
    request,
    isOpenerBusy,
    sign: (wanted: SigningRequest) => run(() => setRequest(wanted)),
    reject() {
      void tellOpener(() => (callbacks.onReject ? callbacks.onReject(leave) : leave()));
    },
    completed(success: boolean, outcome: SigningResult) {
      setRequest(null);
      if (success) void tellOpener(() => callbacks.onSuccess?.(outcome, leave));
      else {
        const reason = outcome.error && explainFailure(outcome.error);
        showDialog('Error', reason || 'Failed to sign transactions');
      }
    },
    cancelled: () => setRequest(null),
  };
}
