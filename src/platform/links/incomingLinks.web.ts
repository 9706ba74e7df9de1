import { decodeAgain } from '@/utils/uris/query';

const HASH_PREFIX = '#link=';

/** Browsers don't support the app's URL schemes, so links arrive as `#link=<URL-encoded link>`. */
export function onIncomingLink(receive: (link: string) => void): () => void {
  const handle = () => {
    const { hash, pathname, search } = window.location;
    if (!hash.startsWith(HASH_PREFIX)) return;
    // Removed from the address: the link may contain a private key, and must not be opened again by a reload
    window.history.replaceState(window.history.state, '', pathname + search);
    receive(decodeAgain(hash.slice(HASH_PREFIX.length)));
  };
  window.addEventListener('hashchange', handle);
  handle();
  return handle;
}
