import { addEventListener, clearInitialURL, getLinkingURL } from 'expo-linking';

/**
 * Calls `receive` once for each link that opens the app. Returns a function to call for each new window of the app, as
 * Android reports no event for the link that has opened it.
 */
export function onIncomingLink(receive: (link: string) => void): () => void {
  const handle = (link: string | null) => {
    clearInitialURL(); // otherwise the same link would come again after a reload of the app
    if (link) receive(link);
  };
  addEventListener('url', ({ url }) => handle(url));
  // Unlike `getInitialURL`, this includes a link that arrived while the app was starting
  const handleOpeningLink = () => handle(getLinkingURL());
  handleOpeningLink();
  return handleOpeningLink;
}
