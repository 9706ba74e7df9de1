import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { accountsWithoutKeys } from '@/services/accounts/record/missingKeys';
import type { AccountRecord } from '@/services/model/types';
import { useAccountsWithKey } from '@/stores/walletStore';

/** Accounts whose keys are really on this phone: after a move to a new phone they may be missing. Empty until this is known. */
export function useKeysOnPhone(): AccountRecord[] {
  const accounts = useAccountsWithKey();
  const { data } = useDebouncedQuery(accounts.map(({ id }) => id).join(), async () => ({
    // What can't be read now isn't missing
    missingIds: (await accountsWithoutKeys().catch(() => [])).map(({ id }) => id),
  }));
  return data ? accounts.filter(({ id }) => !data.missingIds.includes(id)) : [];
}
