import { bridge } from '@/platform/environment';
import { convertAramidMappingsToTokenMappings } from '@/services/network/tokens/bridgedTokens';
import { combineBalances } from './combineBalances';
import type { NetworkId } from '@/services/network/networks';
import type { AccountBalance, AssetBalance } from '@/services/network/types';

const ALGORAND = 'algorand-mainnet';
const ZUN = 'zun-mainnet';
const mappings = convertAramidMappingsToTokenMappings();

const asset = (
  assetId: number,
  amount: number,
  more: Partial<AssetBalance> = {},
): AssetBalance => ({
  assetId,
  amount: BigInt(amount),
  decimals: 6,
  name: `asset ${assetId}`,
  assetType: 'asa',
  ...more,
});
const holding = (amount: number, assets: AssetBalance[], prices?: Partial<AccountBalance>) => ({
  address: 'ADDRESS',
  amount: BigInt(amount),
  minBalance: 100_000n,
  assets,
  rekeyInfo: { isRekeyed: false },
  ...prices,
});

async function combine(balances: Partial<Record<NetworkId, AccountBalance>>) {
  const networkBalances = Object.entries(balances).map(([networkId, balance]) => ({
    networkId: networkId as NetworkId,
    balance,
  }));
  return combineBalances('ADDRESS', networkBalances, mappings);
}

test('twins on both networks are merged into one row with the sum of their amounts', async () => {
  const { assets, ...totals } = await combine({
    [ZUN]: holding(2_000_000, [], { zunPrice: 0.5 }),
    [ALGORAND]: holding(1_000_000, [asset(bridge.zunOnAlgorand, 3_000_000)], { algoPrice: 0 }),
  });
  expect(assets).toMatchObject([
    {
      mappingId: 'zun-zun',
      name: 'ZUN',
      symbol: 'ZUN',
      amount: 5_000_000n,
      isMapped: true,
      primaryNetwork: ZUN,
      sourceBalances: [
        { networkId: ZUN, balance: { assetId: 0, amount: 2_000_000n, usdValue: '0.5' } },
        { networkId: ALGORAND, balance: { amount: 3_000_000n } },
      ],
    },
    { mappingId: 'algo-algo', amount: 1_000_000n, usdValue: undefined },
  ]);
  expect(totals).toMatchObject({
    sourceNetworks: [ZUN, ALGORAND],
    perNetworkAmounts: { [ZUN]: 2_000_000n, [ALGORAND]: 1_000_000n },
    perNetworkPrices: { [ZUN]: 0.5, [ALGORAND]: 0 },
  });
});

test('a network without a balance adds no rows', async () => {
  const { assets, sourceNetworks } = await combine({ [ALGORAND]: holding(1, []) });
  expect(sourceNetworks).toEqual([ALGORAND]);
  expect(assets.map(({ name, primaryNetwork }) => [name, primaryNetwork])).toEqual([
    ['ALGO', ALGORAND],
  ]);
});

test.each([
  ['with other decimals is not added to the amount', { decimals: 0 }, { decimals: 6 }, 7n],
  ['with unknown decimals is not added', {}, { decimals: 0, decimalsUnknown: true }, 7n],
  ['with known decimals replaces an unknown one', { decimals: 0, decimalsUnknown: true }, {}, 5n],
] as const)('a twin %s', async (_, onAlgorand, onZun, amount) => {
  const { assets } = await combine({
    [ALGORAND]: holding(0, [asset(401752010, 7, onAlgorand)]),
    [ZUN]: holding(0, [asset(40266627, 5, onZun)]),
  });
  const row = assets.find(({ mappingId }) => mappingId === 'blapu-blapu');
  expect(row).toMatchObject({ amount, sourceBalances: [{}, {}] });
  expect(row?.decimalsUnknown).toBeUndefined();
});

test('a token belongs only to the first mapping that contains it', async () => {
  const { assets } = await combine({
    [ZUN]: holding(0, [
      asset(302190, 1),
      asset(395614, 1, { assetType: 'arc200' }),
      asset(413153, 1, { assetType: 'arc200' }),
    ]),
    [ALGORAND]: holding(0, [asset(2591862562, 1), asset(3121954282, 2)]),
  });
  expect(assets.map(({ name, isMapped, amount }) => `${name} ${isMapped} ${amount}`)).toEqual([
    'ZUN true 0',
    'USDC true 1',
    'aUSDC true 1',
    'ALGO true 0',
    'UNIT true 3',
    'asset 413153 false 1',
  ]);
});

test('rows are sorted by the total value of their sources', async () => {
  const { assets } = await combine({
    [ZUN]: holding(0, [
      asset(1, 3_000_000, { usdValue: '1' }),
      asset(2, 0, { usdValue: '1000' }),
      asset(302190, 2_000_000, { usdValue: '1' }),
    ]),
    [ALGORAND]: holding(0, [asset(31566704, 2_000_000, { usdValue: '1.000000' })]),
  });
  expect(assets.map(({ name }) => name)).toEqual(['USDC', 'asset 1', 'ZUN', 'ALGO', 'asset 2']);
});

test('a merged row has the best picture of its sources', async () => {
  const { assets } = await combine({
    [ZUN]: holding(0, [asset(302190, 1, { imageUrl: 'ipfs://cid/usdc.png' })]),
    [ALGORAND]: holding(0, [asset(31566704, 1, { imageUrl: ' https://pictures.example/usdc#x ' })]),
  });
  expect(assets.find(({ name }) => name === 'USDC')?.imageUrl).toBe(
    'https://pictures.example/usdc',
  );
});
