import { secureStorage, storage } from '@/platform/adapters';
import { AccountRetrievalError, AccountStorageError } from '@/services/model/errors';
import { naming } from '@/utils/errors/naming';
import { readPlainText } from './storedTexts';

const ACCOUNT_LIST_KEY = 'zun_account_list';

export function getAllAccountIds(): Promise<string[]> {
  return naming(
    'Failed to retrieve account list',
    async () => {
      const ids: unknown = JSON.parse((await readPlainText(ACCOUNT_LIST_KEY)) ?? '[]');
      if (!Array.isArray(ids)) throw new Error('The list is damaged');
      return ids;
    },
    AccountRetrievalError,
  );
}

export const addToAccountList = (accountId: string): Promise<void> =>
  updateList((ids) => (ids.includes(accountId) ? ids : [...ids, accountId]));

export const removeFromAccountList = (accountId: string): Promise<void> =>
  updateList((ids) => ids.filter((id) => id !== accountId));

function updateList(change: (ids: string[]) => string[]): Promise<void> {
  return naming(
    'Failed to update account list',
    async () => {
      const ids = await getAllAccountIds();
      const changed = change(ids);
      if (changed !== ids) await storage.setItem(ACCOUNT_LIST_KEY, JSON.stringify(changed));
    },
    AccountStorageError,
  );
}

export async function deleteAccountList(): Promise<void> {
  await secureStorage.deleteItem(ACCOUNT_LIST_KEY);
  await storage.removeItem(ACCOUNT_LIST_KEY);
}
