import { people } from '~/devnet/seed/inhabitants';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import type { MultiNetworkBalance } from '@/services/network/types';

const { trouble } = networkOnDevnet();

/** What Alice has, as far as the networks or the memory of the last time tell. */
async function load(lastKnown?: MultiNetworkBalance) {
  const { MultiNetworkBalanceService } = await import('./multiNetworkBalance');
  const { address } = people.alice;
  const balance = await MultiNetworkBalanceService.getAggregatedBalance(
    address,
    undefined,
    lastKnown,
  );
  return { ...balance, timestamp: 0 };
}

test('what is known of a network stays while it does not answer', async () => {
  const before = await load();
  expect(before.sourceNetworks).toEqual(['zun-mainnet', 'algorand-mainnet']);

  await trouble({ path: '/algorand/algod/*', kind: 'dropped' });
  expect(await load(before)).toEqual({ ...before, sourceNetworks: ['zun-mainnet'] });
  expect(Object.keys((await load()).perNetworkAmounts)).toEqual(['zun-mainnet']);
});

test('no answer at all is a failure, whatever is known', async () => {
  const before = await load();
  await trouble({ path: '/*/algod/*', kind: 'dropped' });
  await expect(load(before)).rejects.toThrow('Failed to fetch balances from any network');
});
