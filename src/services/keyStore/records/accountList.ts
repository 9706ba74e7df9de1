/*
 * Keeps the ids of all accounts as a JSON array in plain storage. Changes read the current list,
 * compute a new one and write it back. If the list is unusable, it is rebuilt from the keys of the
 * metadata records.
 */
import { secureStorage, storage } from '@/platform/adapters';
import { AccountRetrievalError, AccountStorageError } from '@/services/model/errors';
import { withErrorContext } from '@/utils/errors/withErrorContext';
import { parseJson } from '@/utils/json/parseJson';
import { metadataKeyOf } from './records';
import { readPlainText } from './storedTexts';

const ACCOUNT_LIST_KEY = 'zun_account_list';

export function getAllAccountIds(): Promise<string[]> {
  return withErrorContext(
    'Failed to retrieve account list',
    async () => {
      const ids = parseJson(await readPlainText(ACCOUNT_LIST_KEY));
      // An empty array counts as a valid list. A single id that isn't a string discards the whole
      // list.
      return Array.isArray(ids) && ids.every(isId) ? ids : idsWithMetadata();
    },
    AccountRetrievalError,
  );
}

const isId = (id: unknown) => typeof id === 'string';

/** Replaces a lost or damaged list, so that its accounts can still be found. */
async function idsWithMetadata(): Promise<string[]> {
  // With an empty id, this is the part that all metadata keys share, and what follows it is the
  // id.
  const prefix = metadataKeyOf('');
  const keys = (await storage.getAllKeys()).filter((key) => key.startsWith(prefix));
  return keys.map((key) => key.slice(prefix.length)).sort();
}

/**
 * Returning the same array for a known id tells `updateList` that there is nothing to write.
 */
export const addToAccountList = (accountId: string): Promise<void> =>
  updateList((ids) => (ids.includes(accountId) ? ids : [...ids, accountId]));

export const removeFromAccountList = (accountId: string): Promise<void> =>
  updateList((ids) => ids.filter((id) => id !== accountId));

function updateList(change: (ids: string[]) => string[]): Promise<void> {
  return withErrorContext(
    'Failed to update account list',
    async () => {
      const ids = await getAllAccountIds();
      const changed = change(ids);
      // Compares identity, not content: `filter` makes a new array, so a removal is written even
      // if the id wasn't listed.
      if (changed !== ids) await storage.setItem(ACCOUNT_LIST_KEY, JSON.stringify(changed));
    },
    AccountStorageError,
  );
}

export async function deleteAccountList(): Promise<void> {
  await secureStorage.deleteItem(ACCOUNT_LIST_KEY);
  await storage.removeItem(ACCOUNT_LIST_KEY);
}
