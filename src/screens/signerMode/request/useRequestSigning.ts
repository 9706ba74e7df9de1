import { useEffect, useEffectEvent, useState } from 'react';

import { takeSignerAuthHandoff } from '@/services/signer/authHandoff';
import type { RemoteSignerRequest, RemoteSignerResponse } from '@/services/signer/protocol';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import { useRemoteSignerStore } from '@/stores/remoteSignerStore';

export type RequestSigning =
  | { status: 'signing'; signed: number }
  | { status: 'display'; response: RemoteSignerResponse }
  | { status: 'error'; message: string };

/** Signs the request when the screen opens, with the authorisation given on the review screen. */
export function useRequestSigning(request: RemoteSignerRequest): RequestSigning {
  const [signing, setSigning] = useState<RequestSigning>({ status: 'signing', signed: 0 });

  const sign = useEffectEvent(async () => {
    const response = await RemoteSignerService.signRequest(
      request,
      takeSignerAuthHandoff(request.id),
      (position) => setSigning({ status: 'signing', signed: position }),
    );
    if (!response.ok) {
      setSigning({ status: 'error', message: response.err?.m ?? 'Signing failed' });
      return;
    }
    const { markRequestProcessed, setPendingRequest } = useRemoteSignerStore.getState();
    markRequestProcessed(request.id);
    setPendingRequest(null);
    setSigning({ status: 'display', response });
  });
  useEffect(() => {
    // eslint-disable-next-line react-hooks/set-state-in-effect -- the signing starts here
    void sign();
  }, []);

  return signing;
}
