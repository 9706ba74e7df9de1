import { AppState } from 'react-native';

/** False also while a system prompt covers the app. */
export const isInForeground = (): boolean =>
  !['background', 'inactive'].includes(AppState.currentState ?? '');

/** Calls the listener when the app enters or leaves the foreground. Returns a function that unsubscribes. */
export function onForegroundChange(listener: () => void): () => void {
  const subscription = AppState.addEventListener('change', listener);
  return () => subscription.remove();
}

/** Calls the listener each time the app returns to the foreground. Returns a function that unsubscribes. */
export function onForeground(listener: () => void): () => void {
  const subscription = AppState.addEventListener('change', (state) => {
    if (state === 'active') listener();
  });
  return () => subscription.remove();
}
