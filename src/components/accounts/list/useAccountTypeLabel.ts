import type { AccountRecord } from '@/services/model/types';
import { useLostNetworks, useWalletStore } from '@/stores/walletStore';
import { getAccountTypeLabel } from './accountTypeLabel';

/** For an account of the wallet. An empty string if its key is on this phone. */
export function useAccountTypeLabel(account: AccountRecord): string {
  const lostNetworks = useLostNetworks(account.id);
  return useWalletStore(({ wallet }) =>
    getAccountTypeLabel(account, wallet?.accounts ?? [], lostNetworks),
  );
}
