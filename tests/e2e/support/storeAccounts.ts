import type { Page } from '@playwright/test';
import { expect, typePin } from './wallet.ts';

/** Returns the stored value of the key. If a value is given, it is written first. */
export function storeEntry(page: Page, store: 'wallet' | 'app', key: string, value?: object) {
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

/** The balance is stored in the background, after all networks have responded. */
export const waitForStoredBalance = (page: Page) =>
  expect
    .poll(() => storeEntry(page, 'app', '@zun_wallet_multi_network_balance_cache'))
    .toBeDefined();

/** Adds accounts without keys to the stored wallet, and restarts the app. */
export async function storeAccounts(page: Page, accounts: object[], activeAccountId?: string) {
  const KEY = 'zun_wallet_metadata';
  const wallet = await storeEntry(page, 'wallet', KEY);
  wallet.accounts.push(...accounts);
  wallet.activeAccountId = activeAccountId ?? wallet.activeAccountId;
  await storeEntry(page, 'wallet', KEY, wallet);
  await page.reload();
  await typePin(page);
}
