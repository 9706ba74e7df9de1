import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { AVAILABLE_NETWORKS, type NetworkId } from '@/services/network/networks';
import { findOutOfReach } from '@/services/secure/outOfReach';
import { useAccounts } from '@/stores/walletStore';
import { RiskNote } from './RiskNote';

interface OutOfReachNotesProps {
  /** Whoever is to be paid. Nothing is said of accounts that aren't in the wallet. */
  address: string;
  /** All when absent. */
  networkId?: NetworkId;
}

/** Warns that an account of the wallet is not, or not everywhere, one's own to spend from. */
export function OutOfReachNotes({ address, networkId }: OutOfReachNotesProps) {
  const isListed = useAccounts().some((account) => account.address === address);
  const { answer } = useDebouncedQuery(isListed ? `${networkId} ${address}` : undefined, () =>
    findOutOfReach(address, networkId ? [networkId] : AVAILABLE_NETWORKS),
  );
  return answer?.map((place) => <RiskNote key={place.explanation} {...place} />);
}
