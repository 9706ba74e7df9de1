export const isInForeground = (): boolean => document.visibilityState === 'visible';

export function onForegroundChange(listener: () => void): () => void {
  document.addEventListener('visibilitychange', listener);
  return () => document.removeEventListener('visibilitychange', listener);
}

export const onForeground = (listener: () => void): (() => void) =>
  onForegroundChange(() => isInForeground() && listener());
