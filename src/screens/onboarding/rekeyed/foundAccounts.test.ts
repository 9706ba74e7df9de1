/*
 * Checks the order and the marks that `sortFoundAccounts` gives when one network is flooded with
 * accounts of others.
 */
import type { DiscoveredAuthAccount } from '@/services/accounts/discovery/discoveredAccounts';
import type { NetworkId } from '@/services/network/networks';
import { sortFoundAccounts } from './foundAccounts';

/**
 * Sets just the fields that the sorting reads. The cast covers the missing ones.
 */
const found = (address: string, networkId: NetworkId, balance: bigint) =>
  ({ address, networkId, balance }) as DiscoveredAuthAccount;

test('accounts that strangers have rekeyed to the Ledger are marked and come after the user’s own', () => {
  const strangers = Array.from({ length: 600 }, (_, i) => found(`S${i}`, 'zun-mainnet', 100_000n));
  // The balance of 1n is the smallest here, so only being found on both networks can bring these
  // two to the front.
  const own = (['zun-mainnet', 'algorand-mainnet'] as const).map((id) => found('OWN', id, 1n));
  // Missing on one network like the strangers' accounts, but ahead of them with 5_000_000n against
  // 100_000n.
  const onOne = found('SAVINGS', 'algorand-mainnet', 5_000_000n);
  const ordered = sortFoundAccounts(
    [...strangers, ...own, onOne],
    ['zun-mainnet', 'algorand-mainnet'],
  );
  expect(ordered.slice(0, 3).map(({ address }) => address)).toEqual(['OWN', 'OWN', 'SAVINGS']);
  expect(ordered.filter(({ otherKeyNetworks }) => otherKeyNetworks.length === 0)).toHaveLength(2);
  expect(ordered[2]!.otherKeyNetworks).toEqual(['zun-mainnet']);
});
