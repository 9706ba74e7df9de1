import type { NetworkId } from '@/services/network/networks';
import type { MultiNetworkBalance, TokenMapping } from '@/services/network/types';
import { missingTwins } from './missingTwins';

const ZUN = 'zun-mainnet';
const ALGORAND = 'algorand-mainnet';
type Place = [NetworkId, number];

const mapping = {
  tokens: (
    [
      [ZUN, 302190],
      [ZUN, 395614],
      [ALGORAND, 0],
      [ALGORAND, 31566704],
    ] satisfies Place[]
  ).map(([networkId, assetId]) => ({ networkId, assetId, symbol: 'USDC', decimals: 6 })),
} as unknown as TokenMapping;

test.each<[string, Place[], NetworkId[], number[]]>([
  ['on the other network', [[ZUN, 302190]], [ZUN, ALGORAND], [31566704]],
  ['also in its ASA form on the Zun network', [[ZUN, 395614]], [ZUN, ALGORAND], [31566704, 302190]],
  ['not where the network did not answer', [[ZUN, 302190]], [ZUN], []],
  [
    'though the other network has its id for something that is held',
    [[ZUN, 31566704]],
    [ALGORAND],
    [31566704],
  ],
])('a missing twin is offered %s', (_, held, answered, expected) => {
  // Each in a row of its own, as when another family claims it too
  const assets = held.map(([networkId, assetId]) => ({
    sourceBalances: [{ networkId, balance: { assetId } }],
  }));
  const balance = { assets, sourceNetworks: answered } as unknown as MultiNetworkBalance;
  expect(missingTwins(mapping, balance).map(({ assetId }) => assetId)).toEqual(expected);
});
