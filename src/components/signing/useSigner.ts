import type { NetworkId } from '@/services/network/networks';
import { findSigner, type Signer } from '@/services/secure/signers';
import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { useRegularRetry } from '@/components/hooks/useRegularRetry';

/** Returns who can sign for the account on the network, or undefined until that is known. */
export function useSigner(address: string | undefined, networkId?: NetworkId): Signer | undefined {
  const { data: signer, refetchQuietly } = useDebouncedQuery(
    address && `${networkId} ${address}`,
    () => findSigner(address!, networkId),
  );
  useRegularRetry(signer?.failure ? refetchQuietly : undefined);
  return signer;
}
