import type { LedgerDiscoveryObserver } from './link';

/** Starts a watch that first loads its libraries. The returned function stops it, even if it has not started yet. */
export function watchAfterLoading(
  start: () => Promise<() => void>,
  observer: LedgerDiscoveryObserver,
): () => void {
  const watching = start();
  watching.catch(observer.error);
  return () =>
    void watching.then(
      (stop) => stop(),
      () => undefined, // the error was already reported
    );
}
