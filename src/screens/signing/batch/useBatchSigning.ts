import { useEffect, useRef, useState } from 'react';

import { useLeave } from '@/components/shell/useLeave';
import { useTransactionAuthController } from '@/components/signing/transaction/useTransactionAuthController';
import { showDialog } from '@/platform/dialogs/dialogs';
import {
  clearNavigationCallbacks,
  getNavigationCallbacks,
} from '@/services/authorisation/navigationCallbacks';
import type { SigningRequest, SigningResult } from '@/services/transactions/types';
import { errorMessage } from '@/utils/errors/errorMessage';
import type { UniversalTransactionSigningRouteParams } from '@/navigation/routes';

/** Leads a reviewed batch to a signature or a refusal, and tells whoever opened the screen. */
export function useBatchSigning(params: UniversalTransactionSigningRouteParams) {
  const { callbackId } = params;
  const leave = useLeave();
  const controller = useTransactionAuthController();
  const [callbacks] = useState(() => ({ ...params, ...getNavigationCallbacks(callbackId) }));
  const [request, setRequest] = useState<SigningRequest | null>(null);
  const [isOpenerBusy, setIsOpenerBusy] = useState(false);
  const isTelling = useRef(false); // two fast taps may come between two drawings

  useEffect(() => () => clearNavigationCallbacks(callbackId), [callbackId]);

  /** The opener submits what was signed, or answers somebody, and that must happen once. */
  async function tellOpener(tell: () => Promise<void> | void): Promise<void> {
    if (isTelling.current) return;
    isTelling.current = true;
    setIsOpenerBusy(true);
    try {
      await tell();
    } catch (error) {
      showDialog('Error', errorMessage(error));
    } finally {
      isTelling.current = false;
      setIsOpenerBusy(false);
    }
  }

  return {
    controller,
    request,
    isOpenerBusy,
    sign(wanted: SigningRequest) {
      if (!isTelling.current) setRequest(wanted);
    },
    reject() {
      void tellOpener(() => (callbacks.onReject ? callbacks.onReject(leave) : leave()));
    },
    completed(success: boolean, outcome: SigningResult) {
      setRequest(null);
      if (success) void tellOpener(() => callbacks.onSuccess?.(outcome, leave));
      else showDialog('Error', outcome.error?.message || 'Failed to sign transactions');
    },
    cancelled: () => setRequest(null),
  };
}
