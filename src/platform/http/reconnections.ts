import { useState, useSyncExternalStore } from 'react';

/**
 * In ms. Requests run in parallel, and a single service may be down, so a failed request means that the connection is
 * lost only if there was no response for this time.
 */
const MIN_SILENCE = 5_000;

let lastResponse = -Infinity;
let isLost = false;
let count = 0;
const listeners = new Set<() => void>();

/** Called for every request. */
export function reportRequest(hasResponse: boolean): void {
  if (!hasResponse) {
    isLost ||= Math.abs(Date.now() - lastResponse) > MIN_SILENCE;
    return;
  }
  lastResponse = Date.now();
  if (!isLost) return;
  isLost = false;
  count += 1;
  listeners.forEach((listener) => listener());
}

/** Whether the last requests had no response for a while. */
export const isConnectionLost = (): boolean => isLost;

/** How often the connection has come back. What failed before the last time is worth another try. */
export const countReconnections = (): number => count;

export function onReconnection(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export const useReconnections = (): number =>
  useSyncExternalStore(onReconnection, countReconnections);

/** Like `useState`, but for a failure: when the connection has come back, it is forgotten, so that a retry follows. */
export function useFailureState<T>(none: T) {
  const reconnections = useReconnections();
  const [lastReconnections, setLastReconnections] = useState(reconnections);
  const [failure, setFailure] = useState(none);
  if (lastReconnections !== reconnections) {
    setLastReconnections(reconnections);
    setFailure(none);
  }
  return [failure, setFailure] as const;
}
