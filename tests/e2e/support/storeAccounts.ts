import type { Page } from '@playwright/test';
import { expect, typePin } from './wallet.ts';

type Store = 'wallet' | 'app';

/** Returns the stored value of the key. If a value is given, it is written first. */
function accessEntry(page: Page, store: Store, key: string, value?: object) {
  return page.evaluate(
    async ({ store, key, value }) => {
      const result = <T>(request: IDBRequest<T>) =>
        new Promise<T>((resolve, reject) => {
          request.onsuccess = () => resolve(request.result);
          request.onerror = () => reject(request.error);
        });
      const database = await result(indexedDB.open(store));
      const entries = () => database.transaction('entries', 'readwrite').objectStore('entries');
      if (value) await result(entries().put(JSON.stringify(value), key));
      const stored = await result(entries().get(key));
      database.close();
      return stored && JSON.parse(stored);
    },
    { store, key, value },
  );
}

export const readEntry = (page: Page, store: Store, key: string) => accessEntry(page, store, key);

/**
 * Closes the app and changes a stored value. While the app runs, it could write its own value at the same time.
 * `page.goto('/')` opens it again.
 */
export async function changeEntry<T extends object>(
  page: Page,
  store: Store,
  key: string,
  change: (stored: T) => T,
) {
  const emptyPage = '/closed'; // of the same origin, so it has access to the app's storage
  await page.route(`**${emptyPage}`, (route) => route.fulfill({ contentType: 'text/html' }));
  await page.goto(emptyPage);
  await accessEntry(page, store, key, change(await accessEntry(page, store, key)));
}

/** The balance is stored in the background, after all networks have responded. */
export const waitForStoredBalance = (page: Page) =>
  expect
    .poll(() => readEntry(page, 'app', '@zun_wallet_multi_network_balance_cache'))
    .toBeDefined();

/** Adds accounts without keys to the stored wallet, and restarts the app. */
export async function storeAccounts(page: Page, added: object[], activeAccountId?: string) {
  await changeEntry<{ accounts: object[]; activeAccountId: string }>(
    page,
    'wallet',
    'zun_wallet_metadata',
    ({ accounts, ...wallet }) => ({
      ...wallet,
      accounts: [...accounts, ...added],
      activeAccountId: activeAccountId ?? wallet.activeAccountId,
    }),
  );
  await page.goto('/');
  await typePin(page);
}
