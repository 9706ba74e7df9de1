import { decodeOnceMore } from '@/utils/uris/query';

const MARK = '#link=';

/** A browser knows none of the app's schemes: a link comes as `#link=<URL-encoded link>`. */
export function onIncomingLink(receive: (link: string) => void): () => void {
  const take = () => {
    const { hash, pathname, search } = window.location;
    if (!hash.startsWith(MARK)) return;
    // It may hold a key, and a reload must not bring it again
    window.history.replaceState(window.history.state, '', pathname + search);
    receive(decodeOnceMore(hash.slice(MARK.length)));
  };
  window.addEventListener('hashchange', take);
  take();
  return () => window.removeEventListener('hashchange', take);
}
