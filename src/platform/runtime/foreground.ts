import { AppState } from 'react-native';

/** Calls the listener each time the app comes to the front again. Gives what ends that. */
export function onForeground(listener: () => void): () => void {
  const subscription = AppState.addEventListener('change', (state) => {
    if (state === 'active') listener();
  });
  return () => subscription.remove();
}
