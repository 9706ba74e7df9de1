import type { NetworkId } from '@/services/network/networks';
import type { MultiNetworkBalance, TokenMapping } from '@/services/network/types';
import { missingTwins } from './missingTwins';

const ZUN = 'zun-mainnet';
const ALGORAND = 'algorand-mainnet';
type Token = [NetworkId, number];

const mapping = {
  tokens: (
    [
      [ZUN, 302190],
      [ZUN, 395614],
      [ALGORAND, 0],
      [ALGORAND, 31566704],
    ] satisfies Token[]
  ).map(([networkId, assetId]) => ({ networkId, assetId, symbol: 'USDC', decimals: 6 })),
} as unknown as TokenMapping;

test.each<[string, Token[], NetworkId[], number[]]>([
  ['on the other network', [[ZUN, 302190]], [ZUN, ALGORAND], [31566704]],
  ['also in its ASA form on the Zun network', [[ZUN, 395614]], [ZUN, ALGORAND], [31566704, 302190]],
  ['not if the network did not respond', [[ZUN, 302190]], [ZUN], []],
  [
    'even if the account holds an asset with the same id on the other network',
    [[ZUN, 31566704]],
    [ALGORAND],
    [31566704],
  ],
])('a missing twin is offered %s', (_, held, respondedNetworks, expected) => {
  // Each is in its own row, as if another family contained it too
  const assets = held.map(([networkId, assetId]) => ({
    sourceBalances: [{ networkId, balance: { assetId } }],
  }));
  const balance = { assets, sourceNetworks: respondedNetworks } as unknown as MultiNetworkBalance;
  expect(missingTwins(mapping, balance).map(({ assetId }) => assetId)).toEqual(expected);
});
