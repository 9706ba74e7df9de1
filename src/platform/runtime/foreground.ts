import { AppState } from 'react-native';

/** Whether the app is what the person sees and touches; not so beneath a prompt of the system. */
export const isInFront = (): boolean =>
  !['background', 'inactive'].includes(AppState.currentState ?? '');

/** Calls the listener when the app comes to the front or leaves it. Gives what ends that. */
export function onFrontChange(listener: () => void): () => void {
  const subscription = AppState.addEventListener('change', listener);
  return () => subscription.remove();
}

/** Calls the listener each time the app comes to the front again. Gives what ends that. */
export function onForeground(listener: () => void): () => void {
  const subscription = AppState.addEventListener('change', (state) => {
    if (state === 'active') listener();
  });
  return () => subscription.remove();
}
