import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { AVAILABLE_NETWORKS, type NetworkId } from '@/services/network/networks';
import { findSpendingWarnings } from '@/services/secure/spendingWarnings';
import { useAccounts } from '@/stores/walletStore';
import { RiskNote } from './RiskNote';

interface SpendingWarningsProps {
  /** Whoever is to be paid. Nothing is said of accounts that aren't in the wallet. */
  address: string;
  /** All when absent. */
  networkId?: NetworkId;
}

/** Warns that an account of the wallet is not, or not everywhere, one's own to spend from. */
export function SpendingWarnings({ address, networkId }: SpendingWarningsProps) {
  const isListed = useAccounts().some((account) => account.address === address);
  const { answer } = useDebouncedQuery(isListed ? `${networkId} ${address}` : undefined, () =>
    findSpendingWarnings(address, networkId ? [networkId] : AVAILABLE_NETWORKS),
  );
  return answer?.map((place) => <RiskNote key={place.explanation} {...place} />);
}
