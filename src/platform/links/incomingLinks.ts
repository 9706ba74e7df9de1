import { addEventListener, clearInitialURL, getLinkingURL } from 'expo-linking';

/**
 * Calls `receive` once for the link that opened the app and for each later one. Returns a function that unsubscribes.
 */
export function onIncomingLink(receive: (link: string) => void): () => void {
  const handle = (link: string | null) => {
    clearInitialURL(); // otherwise the same link would come again after a reload of the app
    if (link) receive(link);
  };
  const subscription = addEventListener('url', ({ url }) => handle(url));
  // Unlike `getInitialURL`, this includes a link that arrived while the app was starting
  handle(getLinkingURL());
  return () => subscription.remove();
}
