import type { DiscoveredAuthAccount } from '@/services/accounts/discovery/discoveredAccounts';
import { getNetworkDisplayName, type NetworkId } from '@/services/network/networks';

export interface FoundAccount extends DiscoveredAuthAccount {
  /** Networks where the search didn't find it: another key signs there, perhaps a stranger's. */
  othersSignOn: NetworkId[];
}

/**
 * Anybody can rekey accounts of theirs to a Ledger on one network, hundreds of them. Those that it signs for
 * everywhere come first, then those with the most coins.
 */
export function inOrder(
  accounts: readonly DiscoveredAuthAccount[],
  searched: readonly NetworkId[],
): FoundAccount[] {
  const places = new Map<string, Set<NetworkId>>();
  for (const { address, networkId } of accounts)
    places.set(address, (places.get(address) ?? new Set()).add(networkId));
  return accounts
    .map((account) => ({
      ...account,
      othersSignOn: searched.filter((id) => !places.get(account.address)!.has(id)),
    }))
    .sort(
      (one, other) =>
        one.othersSignOn.length - other.othersSignOn.length || Number(other.balance - one.balance),
    );
}

export const describeOtherKey = (networkIds: readonly NetworkId[]): string =>
  `On ${networkIds.map(getNetworkDisplayName).join(' and ')} another key signs for this account, and may be a stranger’s. Import it only if you know it, and send it nothing there.`;
