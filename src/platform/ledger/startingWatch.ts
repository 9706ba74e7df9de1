import type { LedgerObserver } from './link';

/** Ends a watch also when it is told to before the watch has begun: the libraries load first. */
export function startingWatch(
  start: () => Promise<() => void>,
  observer: LedgerObserver,
): () => void {
  const starting = start();
  starting.catch(observer.error);
  return () =>
    void starting.then(
      (stop) => stop(),
      () => undefined, // reported already
    );
}
