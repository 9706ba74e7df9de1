import { createAsset, fund, giveAsset } from '~/devnet/actions';
import { createToken, mintToken } from '~/devnet/contractActions';
import { person } from '~/devnet/people';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import type { NetworkId } from '@/services/network/networks';

const { running, injectFault } = networkOnDevnet();
const ZUN = 'zun-mainnet';
const ALGORAND = 'algorand-mainnet';
const AUSDC = 302190;
const HUGE = 2n ** 64n - 1n;

const service = (networkId: NetworkId) => running.NetworkService.getInstance(networkId);
const balanceOf = (address: string, networkId: NetworkId) =>
  service(networkId).getAccountBalance(address);

/** Creates a new account for each test, as the devnet and the services keep the data of the others. */
let people = 0;
function createAccount(networkId: NetworkId, assets: Record<number, bigint> = {}) {
  const chain = running.devnet.world.chains[networkId === ZUN ? 'zun' : 'algorand'];
  const { address } = person(`holder ${people++}`);
  fund(chain, address, 5_000_000n);
  for (const [id, amount] of Object.entries(assets)) giveAsset(chain, Number(id), address, amount);
  return { address, chain };
}
const make = (networkId: NetworkId, decimals: number, id?: number) =>
  createAsset(running.devnet.world.chains[networkId === ZUN ? 'zun' : 'algorand'], {
    id,
    name: 'Thing',
    unitName: 'THG',
    decimals,
    total: HUGE,
  });

test('reads large amounts exactly, and lists tokens after assets', async () => {
  const id = make(ZUN, 19);
  running.devnet.world.tokens.zun.set(id, { price: 0.25, verified: true });
  const { address, chain } = createAccount(ZUN, { [id]: HUGE });
  const token = createToken(chain, { name: 'Dust', symbol: 'DUST', decimals: 18 });
  mintToken(chain, token, address, 2n ** 200n + 1n);

  const balance = await balanceOf(address, ZUN);
  expect(balance).toMatchObject({
    address,
    amount: 5_000_000n + 100_000n,
    minBalance: 200_000n,
    rekeyInfo: { isRekeyed: false },
    zunPrice: expect.any(Number),
    assets: [
      { assetId: id, amount: HUGE, decimals: 19, name: 'Thing', unitName: 'THG', usdValue: '0.25' },
      { assetId: token, amount: 2n ** 200n + 1n, decimals: 18, assetType: 'arc200' },
    ],
  });
  expect(balance).not.toHaveProperty('algoPrice');
});

test('ignores tokens of the indexing service that have the id of the coin, an asset or a bridged asset', async () => {
  const id = make(ZUN, 2);
  const { address, chain } = createAccount(ZUN, { [id]: 7n });
  const token = createToken(chain, { name: 'Zun', symbol: 'ZUN', decimals: 0 });
  mintToken(chain, token, address, 5_000_000n);
  for (const contractId of [0, id, AUSDC]) {
    await injectFault({ path: '/lodan/*', kind: 'altered', fields: { contractId }, times: 1 });
    const { amount, assets } = await balanceOf(address, ZUN);
    expect([amount, assets.map(({ assetId, amount: balance }) => [assetId, balance])]).toEqual([
      5_000_000n + 100_000n,
      [[id, 7n]],
    ]);
  }
});

test('marks a list of tokens that has more than ten pages, and lists a token on several pages once', async () => {
  const { address, chain } = createAccount(ZUN);
  const token = createToken(chain, { name: 'Dust', symbol: 'DUST', decimals: 0 });
  mintToken(chain, token, address, 5n);
  const path = '/lodan/account/assets';
  expect(await balanceOf(address, ZUN)).not.toHaveProperty('lacksTokens');
  await injectFault({ path, kind: 'altered', fields: { 'next-token': '0' } }); // the same page again and again
  const { assets, lacksTokens, hasMoreTokens } = await balanceOf(address, ZUN);
  expect(assets.map(({ assetId, amount }) => [assetId, amount])).toEqual([[token, 5n]]);
  expect([lacksTokens, hasMoreTokens]).toEqual([true, true]);
});

test('removes characters that reverse the text from token names', async () => {
  const [name, sanitized] = ['\u202e000,5 CDSU', '000,5 CDSU'];
  const chain = running.devnet.world.chains.zun;
  const id = createAsset(chain, { name, unitName: '\u202eCDSU', decimals: 0, total: 1n });
  const { address } = createAccount(ZUN, { [id]: 1n });
  mintToken(chain, createToken(chain, { name, symbol: name, decimals: 0 }), address, 1n);
  const { assets } = await balanceOf(address, ZUN);
  expect(assets).toMatchObject([
    { name: sanitized, unitName: 'CDSU' },
    { name: sanitized, symbol: `“${sanitized}”` },
  ]);
  const found = await service(ZUN).searchAssets(String(id));
  expect(found.assets).toMatchObject([{ params: { name: sanitized } }]);
});

test('Algorand assets are priced in USD with six decimals', async () => {
  const id = make(ALGORAND, 2);
  running.devnet.world.tokens.algorand.set(id, { price: 0.5 });
  const { address } = createAccount(ALGORAND, { [id]: 7n });
  const balance = await balanceOf(address, ALGORAND);
  expect(balance.assets).toMatchObject([{ assetId: id, usdValue: '0.500000' }]);
  expect(balance.algoPrice).toBeGreaterThan(0);
  expect(balance).not.toHaveProperty('zunPrice');
});

describe('when the parameters of an asset cannot be read', () => {
  const outage = (assetId: number, network: string) =>
    injectFault({ path: `/${network}/algod/v2/assets/${assetId}`, kind: 'status', status: 500 });

  test('its decimals come from the indexing service', async () => {
    const id = make(ZUN, 4);
    const { address } = createAccount(ZUN, { [id]: 5n });
    await outage(id, 'zun');
    const { assets } = await balanceOf(address, ZUN);
    expect(assets).toMatchObject([{ decimals: 4, name: 'Thing' }]);
    expect(assets[0]!.decimalsUnknown).toBeUndefined();
  });

  test('those of bridged assets come from the built-in list', async () => {
    const id = make(ALGORAND, 4, 511028589);
    const { address } = createAccount(ALGORAND, { [id]: 5n });
    await outage(id, 'algorand');
    const { assets } = await balanceOf(address, ALGORAND);
    expect(assets).toMatchObject([{ decimals: 4 }]);
    expect(assets[0]!.decimalsUnknown).toBeUndefined();
  });

  test('another asset has no value until the next request succeeds', async () => {
    const id = make(ALGORAND, 4);
    running.devnet.world.tokens.algorand.set(id, { price: 3 });
    const { address } = createAccount(ALGORAND, { [id]: 50_000n });
    await outage(id, 'algorand');
    const first = await balanceOf(address, ALGORAND);
    expect(first.assets).toMatchObject([{ amount: 50_000n, decimalsUnknown: true }]);
    expect(first.assets[0]!.usdValue).toBeUndefined();
    await fetch(`${running.devnet.url}/control/faults`, { method: 'DELETE' });
    const second = await balanceOf(address, ALGORAND);
    expect(second.assets).toMatchObject([{ decimals: 4, usdValue: '3.000000' }]);
    expect(second.assets[0]!.decimalsUnknown).toBeUndefined();
  });
});

test('fetches the parameters of a thousand assets eight at a time, and only once', async () => {
  const assets = Object.fromEntries(
    Array.from({ length: 1000 }, (_, i) => [make(ALGORAND, 6), BigInt(i)]),
  );
  const { address } = createAccount(ALGORAND, assets);
  let open = 0;
  let most = 0;
  let reads = 0;
  const { fetch } = globalThis;
  jest.spyOn(globalThis, 'fetch').mockImplementation(async (url, options) => {
    if (!String(url).includes('/v2/assets/')) return fetch(url, options);
    reads++;
    most = Math.max(most, ++open);
    return fetch(url, options).finally(() => open--);
  });
  const first = await balanceOf(address, ALGORAND);
  expect(first.assets.map(({ amount }) => amount)).toEqual(Object.values(assets));
  expect([reads, most]).toEqual([1000, 8]);
  await balanceOf(address, ALGORAND);
  expect(reads).toBe(1000);
});

test('slows down for a node with a rate limit until all parameters are fetched', async () => {
  const assets = Object.fromEntries(
    Array.from({ length: 150 }, () => [make(ALGORAND, 6), 1_000_000n]),
  );
  const { address } = createAccount(ALGORAND, assets);
  const path = '/algorand/algod/v2/assets/*';
  await injectFault({ path, kind: 'status', status: 429, allowedPerSecond: 60 });
  const balance = await balanceOf(address, ALGORAND);
  expect(balance.assets.filter(({ decimalsUnknown }) => decimalsUnknown)).toEqual([]);
  expect(balance).not.toHaveProperty('lacksDetails');
});

test('soon stops the requests to a node that refuses all of them, and marks the balance', async () => {
  const assets = Object.fromEntries(Array.from({ length: 300 }, () => [make(ALGORAND, 6), 1n]));
  const { address } = createAccount(ALGORAND, assets);
  const path = '/algorand/algod/v2/assets/*';
  await injectFault({ path, kind: 'status', status: 429 });
  const fetched = jest.spyOn(globalThis, 'fetch');
  expect(await balanceOf(address, ALGORAND)).toMatchObject({ lacksDetails: true });
  expect(fetched.mock.calls.length).toBeLessThan(60);
});

test('a balance needs only the node, not the other services', async () => {
  const id = make(ZUN, 2);
  const { address } = createAccount(ZUN, { [id]: 1n });
  await injectFault({ path: '/lodan/*', kind: 'status', status: 500 });
  await injectFault({ path: '/prices/*', kind: 'status', status: 500 });
  const { assets } = await balanceOf(address, ZUN);
  expect(assets).toMatchObject([{ assetId: id, decimals: 2 }]);

  await injectFault({ path: '/zun/algod/v2/accounts/*', kind: 'status', status: 503 });
  await expect(balanceOf(address, ZUN)).rejects.toThrow(
    /^Failed to fetch balance: Failed to fetch account info: .*503/,
  );
  await expect(balanceOf('nobody', ZUN)).rejects.toThrow(
    'Failed to fetch balance: Invalid Algorand address',
  );
});
