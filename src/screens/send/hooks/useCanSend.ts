import { type AccountRecord, AccountType } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import { useSigner } from '@/components/signing/useSigner';

/** Whether the account can send at all: one that is only watched needs a key of the wallet that signs for it. */
export function useCanSend(account: AccountRecord | null, networkId: NetworkId) {
  const isWatched = account?.type === AccountType.WATCH;
  const signer = useSigner(isWatched ? account.address : undefined, networkId);
  return {
    maySend: !isWatched || signer?.keyHolder !== undefined,
    hasLedgerSigner: signer?.keyLocation === 'ledger',
  };
}
