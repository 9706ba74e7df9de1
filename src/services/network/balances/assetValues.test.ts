import type { MultiNetworkBalance } from '@/services/network/types';
import { knownUsdValues } from './assetValues';

test.each([
  ['no network responded', {}, [], undefined, {}],
  [
    'an empty account whose tokens are unknown',
    { zun: 0n, algorand: 0n },
    ['zun'],
    undefined,
    { algorand: 0 },
  ],
  ['only one network responded', { algorand: 5_000_000n }, [], 5, { algorand: 5 }],
  ['an empty account', { zun: 0n, algorand: 0n }, [], 0, { zun: 0, algorand: 0 }],
])('an unknown value is undefined and not 0: %s', (_, amounts, incomplete, total, each) => {
  const onNetworks = <T>(values: Record<string, T>) =>
    Object.fromEntries(Object.entries(values).map(([name, value]) => [`${name}-mainnet`, value]));
  const balance = {
    assets: Object.entries(onNetworks<bigint>(amounts)).map(([networkId, amount]) => ({
      sourceBalances: [{ networkId, balance: { assetId: 0, amount, decimals: 6 } }],
    })),
    perNetworkAmounts: onNetworks<bigint>(amounts),
    perNetworkPrices: onNetworks({ zun: 1, algorand: 1 }),
    incompleteNetworks: incomplete.map((name) => `${name}-mainnet`),
  } as unknown as MultiNetworkBalance;
  const values = knownUsdValues(balance);
  expect([values.total, values.perNetwork]).toEqual([total, onNetworks<number>(each)]);
});
