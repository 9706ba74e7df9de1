import { useEffect, useEffectEvent } from 'react';

import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { useScreenFocus } from '@/components/hooks/useScreenFocus';
import { accountsWithoutKeys } from '@/services/accounts/record/missingKeys';
import type { AccountRecord } from '@/services/model/types';
import { useAccountsWithKey } from '@/stores/walletStore';

/**
 * Accounts whose keys are really on this phone: after a move to a new phone they may be missing. Undefined until this is
 * known.
 */
export function useKeysOnPhone(): AccountRecord[] | undefined {
  const accounts = useAccountsWithKey();
  const { data, refetchQuietly } = useDebouncedQuery(
    accounts.map(({ id }) => id).join(),
    async () => ({
      // What can't be read now isn't missing
      missingIds: (await accountsWithoutKeys().catch(() => [])).map(({ id }) => id),
    }),
  );
  const isFocused = useScreenFocus();
  const readAgain = useEffectEvent(refetchQuietly);
  useEffect(() => {
    if (isFocused) readAgain(); // a missing key may have been imported meanwhile
  }, [isFocused]);
  return data && accounts.filter(({ id }) => !data.missingIds.includes(id));
}
