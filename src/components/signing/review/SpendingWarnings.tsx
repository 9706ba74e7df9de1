import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { AVAILABLE_NETWORKS, type NetworkId } from '@/services/network/networks';
import { findSpendingWarnings } from '@/services/secure/spendingWarnings';
import { useAccounts } from '@/stores/walletStore';
import { RiskNote } from './RiskNote';

interface SpendingWarningsProps {
  /** The recipient. There are no warnings for accounts that are not in the wallet. */
  address: string;
  /** All networks if missing. */
  networkId?: NetworkId;
}

/** Warns if the recipient is in the wallet, but the wallet can't sign for it on one or all of the networks. */
export function SpendingWarnings({ address, networkId }: SpendingWarningsProps) {
  const isInWallet = useAccounts().some((account) => account.address === address);
  const { data } = useDebouncedQuery(isInWallet ? `${networkId} ${address}` : undefined, () =>
    findSpendingWarnings(address, networkId ? [networkId] : AVAILABLE_NETWORKS),
  );
  return data?.map((warning) => <RiskNote key={warning.explanation} {...warning} />);
}
