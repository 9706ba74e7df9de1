const STORE = 'entries';

type Transaction = <T>(mode: IDBTransactionMode, work: (store: IDBObjectStore) => T) => Promise<T>;

/**
 * Opens an IndexedDB database with a single object store, and returns a function that runs transactions on it. `work`
 * must create all its requests synchronously. They have succeeded when the returned promise resolves.
 */
export function objectStore(databaseName: string): Transaction {
  let database: Promise<IDBDatabase> | undefined;

  const connect = () => {
    database ??= openDatabase(databaseName, () => (database = undefined));
    database.catch(() => (database = undefined));
    return database;
  };

  return async (mode, work) => {
    const transaction = (await connect()).transaction(STORE, mode, { durability: 'strict' });
    const completed = new Promise<void>((resolve, reject) => {
      transaction.oncomplete = () => resolve();
      transaction.onabort = () => reject(transaction.error ?? new Error('The write was aborted'));
    });
    const result = work(transaction.objectStore(STORE));
    await completed;
    return result;
  };
}

function openDatabase(name: string, onLost: () => void): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open(name, 1);
    request.onupgradeneeded = () => request.result.createObjectStore(STORE);
    request.onerror = () => reject(request.error);
    request.onsuccess = () => {
      const database = request.result;
      database.onclose = onLost; // the browser closes it when the site's data is cleared
      database.onversionchange = () => {
        database.close();
        onLost();
      };
      resolve(database);
    };
  });
}
