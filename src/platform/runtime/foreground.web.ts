/** Whether the page is in view. */
export const isInFront = (): boolean => document.visibilityState === 'visible';

/** Calls the listener each time the page comes into view again. Gives what ends that. */
export function onForeground(listener: () => void): () => void {
  const onChange = () => {
    if (isInFront()) listener();
  };
  document.addEventListener('visibilitychange', onChange);
  return () => document.removeEventListener('visibilitychange', onChange);
}
