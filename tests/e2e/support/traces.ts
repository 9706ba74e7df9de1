/*
 * Collects what the app leaves behind, so that a test can search it for secrets. One part lists
 * the forms in which a mnemonic and a PIN could appear. The other gathers text from the browser's
 * storage, the navigation state, the console and the network. `watchTraces` combines a recorder
 * inside the page with listeners outside it, and joins both with the final contents of the
 * storage.
 */
import type { Page } from '@playwright/test';
import { mnemonicToSecretKey } from 'algosdk';
import { inspect } from 'node:util';

/** Returns the secrets in all encodings in which they could leak. */
export function getSecretForms(mnemonic: string, pin: string): string[] {
  const { sk } = mnemonicToSecretKey(mnemonic);
  // The secret key has 64 bytes: the seed, then the public key.
  const seed = Buffer.from(sk.slice(0, 32));
  // Four words in a row are enough to recognise the mnemonic, even if only its beginning was
  // written.
  const words = mnemonic.split(' ').slice(0, 4);
  // 40 characters of base64 stand for the first 30 bytes. The last 2 bytes of the seed are left
  // out because their characters depend on what follows: padding, or the public key if the whole
  // secret key was encoded. The bytes joined with commas match the way in which `storedTexts`
  // writes binary data.
  return [
    ...[' ', ',', ', ', '","', '\n'].map((separator) => words.join(separator)),
    seed.toString('hex'),
    seed.toString('hex').toUpperCase(),
    seed.toString('base64').slice(0, 40),
    seed.toString('base64url').slice(0, 40),
    seed.subarray(0, 8).join(','),
    pin,
    Buffer.from(pin).toString('hex'),
    Buffer.from(pin).toString('base64'),
  ];
}

/** Returns all unencrypted data in the browser's storage. */
export function storedTexts(page: Page): Promise<string> {
  return page.evaluate(async () => {
    const settled = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    const texts: unknown[] = [{ ...localStorage }, { ...sessionStorage }, document.cookie];
    for (const { name } of await indexedDB.databases()) {
      const database = await settled(indexedDB.open(name!));
      for (const store of database.objectStoreNames) {
        const entries = database.transaction(store).objectStore(store);
        texts.push(name, await settled(entries.getAllKeys()));
        // A new transaction, as the first one may have finished after its keys were read.
        texts.push(await settled(database.transaction(store).objectStore(store).getAll()));
      }
      // An open connection could block the app from upgrading or deleting the database.
      database.close();
    }
    // JSON would turn an ArrayBuffer into {}, so its bytes are listed instead. Many stored values
    // are themselves JSON in a string. Removing the backslashes before their quotes lets patterns
    // such as the one in `storedRequests` match. The result is for searching and can't be parsed
    // again.
    return JSON.stringify(texts, (_, value) =>
      value instanceof ArrayBuffer ? [...new Uint8Array(value)] : value,
    ).replaceAll('\\"', '"');
  });
}

/** Runs in the page. Reads the navigation state from React's internal tree, as the app doesn't expose it. */
function readNavigation(): string {
  type Fiber = { child?: Fiber; sibling?: Fiber; memoizedProps?: { state?: unknown } };
  const root = document.getElementById('root') ?? {};
  const container = Object.entries<{ stateNode: { current: Fiber } }>(root).find(([key]) =>
    key.startsWith('__reactContainer'),
  );
  const states: string[] = [];
  const visit = (fiber?: Fiber) => {
    // Siblings are visited in a loop and only children by recursion, so the call depth follows the
    // depth of the tree, not the length of lists.
    for (let next = fiber; next; next = next.sibling) {
      const state = next.memoizedProps?.state;
      if (state && typeof state === 'object' && 'routes' in state) {
        // JSON.stringify throws on a bigint.
        states.push(
          JSON.stringify(state, (_, value) => (typeof value === 'bigint' ? String(value) : value)),
        );
      }
      visit(next.child);
    }
  };
  // Before React has rendered there is no container, and the result is an empty string.
  visit(container?.[1].stateNode.current);
  return states.join('\n');
}

export async function navigationState(page: Page): Promise<string> {
  const state = await page.evaluate(readNavigation);
  // A search for secrets in an empty text would succeed without having checked anything.
  if (!state) throw new Error('No navigation state was found');
  return state;
}

/** Runs in the page. Records every stored value, and the navigation state on every change of the page. */
function recordTraces(navigation: () => string) {
  // The page changes often without a new navigation state. The set keeps each text once.
  const traces = new Set<string>();
  Object.assign(globalThis, { traces });
  new MutationObserver(() => traces.add(navigation())).observe(document, {
    childList: true,
    subtree: true,
  });
  const { put } = IDBObjectStore.prototype;
  // The original method is called with the same store, so the app's own writes still work. This
  // also catches values that are overwritten or deleted later.
  IDBObjectStore.prototype.put = function (value, key) {
    traces.add(`${key} ${typeof value === 'string' ? value : JSON.stringify(value)}`);
    return put.call(this, value, key);
  };
  const { setItem } = Storage.prototype;
  Storage.prototype.setItem = function (key, value) {
    traces.add(`${key} ${value}`);
    setItem.call(this, key, value);
  };
}

/**
 * Call this before the app is opened, and don't reload the page. The returned function returns everything that was
 * logged, sent, stored or in the navigation state since then, even temporarily.
 */
export async function watchTraces(page: Page): Promise<() => Promise<string>> {
  // Promises are stored as they are, since event listeners aren't awaited. They are resolved at
  // the end.
  const messages: (string | Promise<string>)[] = [];
  page.on('console', (message) => {
    // Fetches the logged objects in full, as the message's text may shorten them. A value that
    // can't be fetched becomes an empty string.
    const values = message.args().map((value) => value.jsonValue().catch(() => ''));
    messages.push(
      message.text(),
      Promise.all(values).then((all) => inspect(all, { depth: 8 })),
    );
  });
  page.on('pageerror', (error) => messages.push(error.message));
  page.on('request', (request) => messages.push(request.url(), request.postData() ?? ''));
  page.on('websocket', (socket) =>
    socket.on('framesent', ({ payload }) => messages.push(String(payload))),
  );
  // Both functions are inserted as source code, so they can use only what they declare themselves
  // and what the browser provides. The script runs before the app's own, and again after a reload,
  // which would start with an empty set.
  await page.addInitScript(`(${recordTraces})(${readNavigation})`);
  return async () => {
    const noted = await page.evaluate<string[]>('[...traces]');
    // The final storage adds what the recorder doesn't intercept, such as cookies.
    return [...noted, await storedTexts(page), ...(await Promise.all(messages))].join('\n');
  };
}
