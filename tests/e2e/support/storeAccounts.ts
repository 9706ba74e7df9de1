import type { Page } from '@playwright/test';
import { typePin } from './wallet.ts';

/** Adds accounts without a key to the stored wallet, and starts the app again. */
export async function storeAccounts(page: Page, accounts: object[], activeAccountId?: string) {
  await page.evaluate(
    async ({ accounts, activeAccountId }) => {
      const KEY = 'zun_wallet_metadata';
      const result = <T>(request: IDBRequest<T>) =>
        new Promise<T>((resolve, reject) => {
          request.onsuccess = () => resolve(request.result);
          request.onerror = () => reject(request.error);
        });
      const database = await result(indexedDB.open('wallet'));
      const entries = () => database.transaction('entries', 'readwrite').objectStore('entries');
      const wallet = JSON.parse(await result(entries().get(KEY)));
      wallet.accounts.push(...accounts);
      wallet.activeAccountId = activeAccountId ?? wallet.activeAccountId;
      await result(entries().put(JSON.stringify(wallet), KEY));
      database.close();
    },
    { accounts, activeAccountId },
  );
  await page.reload();
  await typePin(page);
}
