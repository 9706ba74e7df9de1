import { useEffect, useEffectEvent } from 'react';

import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { useScreenFocus } from '@/components/hooks/useScreenFocus';
import { findMissingKeys } from '@/services/accounts/record/missingKeys';
import type { AccountRecord } from '@/services/model/types';
import { useAccountsWithKey } from '@/stores/walletStore';

/**
 * Accounts whose keys are really on this phone: after a move to a new phone they may be missing. Undefined until this is
 * known.
 */
export function useKeysOnPhone(): AccountRecord[] | undefined {
  const accounts = useAccountsWithKey();
  const { data: missingKeys, refetchQuietly } = useDebouncedQuery(
    accounts.map(({ id }) => id).join(),
    findMissingKeys,
  );
  const isFocused = useScreenFocus();
  const readAgain = useEffectEvent(refetchQuietly);
  useEffect(() => {
    if (isFocused) readAgain(); // a missing key may have been imported meanwhile
  }, [isFocused]);
  return (
    missingKeys && accounts.filter(({ id }) => !missingKeys.some((missing) => missing.id === id))
  );
}
