import type { DiscoveredAuthAccount } from '@/services/accounts/discovery/discoveredAccounts';
import { joinNetworkNames, type NetworkId } from '@/services/network/networks';

export interface FoundAccount extends DiscoveredAuthAccount {
  /** Networks where the account isn't rekeyed to the Ledger: another key signs there, perhaps a stranger's. */
  otherKeyNetworks: NetworkId[];
}

/**
 * Sorts accounts that the Ledger signs for on all networks first, then by balance. Otherwise a stranger could hide the
 * user's accounts by rekeying hundreds of others to the same Ledger on one network.
 */
export function sortFoundAccounts(
  accounts: readonly DiscoveredAuthAccount[],
  searched: readonly NetworkId[],
): FoundAccount[] {
  const networksOf = new Map<string, Set<NetworkId>>();
  for (const { address, networkId } of accounts)
    networksOf.set(address, (networksOf.get(address) ?? new Set()).add(networkId));
  return accounts
    .map((account) => ({
      ...account,
      otherKeyNetworks: searched.filter((id) => !networksOf.get(account.address)!.has(id)),
    }))
    .sort(
      (one, other) =>
        one.otherKeyNetworks.length - other.otherKeyNetworks.length ||
        Number(other.balance - one.balance),
    );
}

export const describeOtherKey = (networkIds: readonly NetworkId[]): string =>
  `On ${joinNetworkNames(networkIds)} another key signs for this account, and may be a stranger’s. Import it only if you know it, and send it nothing there.`;
