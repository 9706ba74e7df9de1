import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { useRegularRetry } from '@/components/hooks/useRegularRetry';
import { type AccountRecord, AccountType } from '@/services/model/types';
import { AVAILABLE_NETWORKS, type NetworkId } from '@/services/network/networks';
import { findSigners } from '@/services/secure/signers';

/** A watch account can only send where the wallet has the key that signs for it, which may be on one network only. */
export function useCanSend(account: AccountRecord | null, networkId: NetworkId) {
  const watched = account?.type === AccountType.WATCH ? account.address : undefined;
  const query = useDebouncedQuery(watched, () => findSigners(watched!));
  const signers = query.data;
  const hasFailed = signers?.some(({ failure }) => failure);
  useRegularRetry(hasFailed ? query.refetchQuietly : undefined);
  const signer = signers?.[AVAILABLE_NETWORKS.indexOf(networkId)];
  return {
    canSend: !watched || signer?.keyHolder !== undefined,
    isChecking: !!watched && !signers,
    /** The account can't send on any network, as far as that is known. */
    isWatchOnly: !!watched && !signers?.some(({ keyHolder }) => keyHolder),
    /** Set if that could not be looked up. */
    checkAgain: hasFailed ? query.refetch : undefined,
    hasLedgerSigner: signer?.keyLocation === 'ledger',
  };
}
