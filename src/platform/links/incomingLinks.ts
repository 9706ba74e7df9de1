import { addEventListener, clearInitialURL, getLinkingURL } from 'expo-linking';

/** Hands over the link that opened the app and every later one, each once. Gives what stops it. */
export function onIncomingLink(receive: (link: string) => void): () => void {
  const take = (link: string | null) => {
    clearInitialURL(); // or a reload of the app would be handed the same link again
    if (link) receive(link);
  };
  const subscription = addEventListener('url', ({ url }) => take(url));
  // Unlike the initial URL, this also knows a link that came while the app was starting
  take(getLinkingURL());
  return () => subscription.remove();
}
