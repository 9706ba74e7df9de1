import type { Page } from '@playwright/test';
import { mnemonicToSecretKey } from 'algosdk';

/** The secrets in every form in which they might be written. */
export function secretsOf(mnemonic: string, pin: string): string[] {
  const { sk } = mnemonicToSecretKey(mnemonic);
  const seed = Buffer.from(sk.slice(0, 32));
  const words = mnemonic.split(' ').slice(0, 4);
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

/** Everything in the browser's databases and its other stores that is not encrypted. */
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
        texts.push(await settled(database.transaction(store).objectStore(store).getAll()));
      }
      database.close();
    }
    return JSON.stringify(texts, (_, value) =>
      value instanceof ArrayBuffer ? [...new Uint8Array(value)] : value,
    ).replaceAll('\\"', '"');
  });
}

/** Read where React keeps it: the app gives nobody its navigation. */
export function navigationState(page: Page): Promise<string> {
  return page.evaluate(() => {
    type Fiber = { child?: Fiber; sibling?: Fiber; memoizedProps?: { state?: unknown } };
    const root = document.getElementById('root')! as unknown as Record<
      string,
      { stateNode: { current: Fiber } }
    >;
    const key = Object.keys(root).find((name) => name.startsWith('__reactContainer'))!;
    const states: string[] = [];
    const visit = (fiber?: Fiber) => {
      for (let next = fiber; next; next = next.sibling) {
        const state = next.memoizedProps?.state;
        if (state && typeof state === 'object' && 'routes' in state) {
          states.push(JSON.stringify(state));
        }
        visit(next.child);
      }
    };
    visit(root[key]!.stateNode.current);
    if (states.length === 0) throw new Error('No navigation state was found');
    return states.join('\n');
  });
}
