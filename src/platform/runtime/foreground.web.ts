/** Whether the page is in view. */
export const isInFront = (): boolean => document.visibilityState === 'visible';

/** Calls the listener when the page comes into view or leaves it. Gives what ends that. */
export function onFrontChange(listener: () => void): () => void {
  document.addEventListener('visibilitychange', listener);
  return () => document.removeEventListener('visibilitychange', listener);
}

/** Calls the listener each time the page comes into view again. Gives what ends that. */
export const onForeground = (listener: () => void): (() => void) =>
  onFrontChange(() => isInFront() && listener());
