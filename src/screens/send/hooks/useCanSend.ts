import { type AccountRecord, AccountType } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import { useSigner } from '@/components/signing/useSigner';

/** A watch account can only send if the wallet has the key that signs for it. */
export function useCanSend(account: AccountRecord | null, networkId: NetworkId) {
  const isWatched = account?.type === AccountType.WATCH;
  const signer = useSigner(isWatched ? account.address : undefined, networkId);
  return {
    canSend: !isWatched || signer?.keyHolder !== undefined,
    hasLedgerSigner: signer?.keyLocation === 'ledger',
  };
}
