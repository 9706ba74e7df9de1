import type { AccountRecord } from '@/services/model/types';
import { useAccounts } from '@/stores/walletStore';

/**
 * The account that pays for what is entered on a page. Once somebody has begun there, it stays the same until another
 * one is chosen on that page, as a tap on a notification, for example, can change the active account. The page keeps its
 * id in a state.
 */
export function usePayer<Active extends AccountRecord | null>(
  active: Active,
  isBegun: boolean,
  [accountId, setAccountId]: readonly [string | undefined, (accountId?: string) => void],
): AccountRecord | Active {
  const accounts = useAccounts();
  const kept = isBegun ? accounts.find(({ id }) => id === accountId) : undefined;
  const payer: AccountRecord | Active = kept ?? active;
  if (payer?.id !== accountId) setAccountId(payer?.id);
  return payer;
}
