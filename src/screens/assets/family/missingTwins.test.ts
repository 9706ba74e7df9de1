import type { NetworkId } from '@/services/network/networks';
import type { MultiNetworkAssetBalance, TokenMapping } from '@/services/network/types';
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
  const sourceBalances = held.map(([networkId, assetId]) => ({ networkId, balance: { assetId } }));
  const row = { sourceBalances } as unknown as MultiNetworkAssetBalance;
  expect(missingTwins(row, mapping, answered).map(({ assetId }) => assetId)).toEqual(expected);
});
