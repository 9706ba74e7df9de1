import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { findSpendingWarnings } from '@/services/secure/spendingWarnings';
import { useAccounts } from '@/stores/walletStore';
import { RiskNote } from './RiskNote';

/** Warns if the account is in the wallet, but the wallet can't sign for it on one or all of the networks. */
export function SpendingWarnings({ address }: { address: string }) {
  const isInWallet = useAccounts().some((account) => account.address === address);
  const { data } = useDebouncedQuery(isInWallet ? address : undefined, () =>
    findSpendingWarnings(address),
  );
  return data?.map((warning) => <RiskNote key={warning.explanation} {...warning} />);
}
