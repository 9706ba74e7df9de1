/*
 * Tracks signing requests from the moment they are shown until a response arrives or they are
 * cancelled. Completing one calls its callback, notes the activity of the paired signer and
 * removes the entry.
 */
import type { StoreApi } from 'zustand';

import type { PendingSignatureRequest, RemoteSignerActions, RemoteSignerState } from './types';

type Store = StoreApi<RemoteSignerState & RemoteSignerActions>;

/** The requests that this wallet has shown as QR codes and that the signer phone has not answered yet. In memory only. */
export function pendingSignatureActions(set: Store['setState'], get: Store['getState']) {
  const change = (work: (requests: Map<string, PendingSignatureRequest>) => void) => {
    // Works on a copy, because subscribers compare by identity and would miss a change made inside
    // the existing Map.
    const pendingSignatureRequests = new Map(get().pendingSignatureRequests);
    work(pendingSignatureRequests);
    set({ pendingSignatureRequests });
  };

  return {
    createPendingSignatureRequest: (request, onComplete) =>
      change((requests) =>
        requests.set(request.id, { request, createdAt: Date.now(), onComplete }),
      ),

    completePendingSignatureRequest: (requestId, response) => {
      const { pendingSignatureRequests, pairedSigners, updateSignerActivity } = get();
      const pending = pendingSignatureRequests.get(requestId);
      // A response that arrives twice finds no entry the second time, so the callback isn't called
      // again.
      if (!pending) return;
      pending.onComplete?.(response);
      // The first paired device that has at least one of these addresses counts as the one that
      // signed.
      const signers = new Set(pending.request.txns.map(({ s }) => s));
      const paired = [...pairedSigners.values()].find(({ addresses }) =>
        addresses.some((address) => signers.has(address)),
      );
      // Not awaited: if the activity can't be stored, that is logged and the request still
      // completes.
      if (paired)
        updateSignerActivity(paired.deviceId).catch((error) =>
          console.warn('[RemoteSignerStore] Failed to note a signer’s activity:', error),
        );
      change((requests) => requests.delete(requestId));
    },

    cancelPendingSignatureRequest: (requestId) => change((requests) => requests.delete(requestId)),
  } satisfies Partial<RemoteSignerActions>;
}
