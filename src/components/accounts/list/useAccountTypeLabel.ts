import type { AccountRecord } from '@/services/model/types';
import { useControl, useWalletStore } from '@/stores/walletStore';
import { getAccountTypeLabel } from './accountTypeLabel';

/** For an account of the wallet. An empty string if its key is on this phone. */
export function useAccountTypeLabel(account: AccountRecord): string {
  const control = useControl(account.id);
  return useWalletStore(({ wallet }) =>
    getAccountTypeLabel(account, wallet?.accounts ?? [], control),
  );
}
