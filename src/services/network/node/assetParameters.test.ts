import { createAsset, fund, giveAsset } from '~/devnet/actions';
import { createToken, mintToken } from '~/devnet/contractActions';
import { person } from '~/devnet/people';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import type { NetworkId } from '@/services/network/networks';
import { wait } from '@/utils/async/wait';

const { running, injectFault } = networkOnDevnet();
const ZUN = 'zun-mainnet';
const USDC = 31566704;

const chainOf = (id: NetworkId) => running.devnet.world.chains[id === ZUN ? 'zun' : 'algorand'];
const network = (id: NetworkId) => running.NetworkService.getInstance(id);

let people = 0;
/** A new account that holds 40 whole tokens with 6 decimals. */
function createHolder(networkId: NetworkId, kind: 'asset' | 'token' | typeof USDC) {
  const chain = chainOf(networkId);
  const { address } = person(`holder ${people++}`);
  fund(chain, address, 5_000_000n);
  if (kind === 'token') {
    const id = createToken(chain, { name: 'Thing', symbol: 'THG', decimals: 6 });
    mintToken(chain, id, address, 40_000_000n);
    return { address, id };
  }
  const asset = { name: 'Thing', unitName: 'THG', decimals: 6, total: 10n ** 15n };
  const id = kind === USDC ? USDC : createAsset(chain, asset);
  giveAsset(chain, id, address, 40_000_000n);
  return { address, id };
}
const readBalanceDecimals = async (networkId: NetworkId, address: string) => {
  const { assets } = await network(networkId).getAccountBalance(address);
  return assets.map(({ decimals }) => decimals);
};
const wrongDecimals = { kind: 'altered', fields: { decimals: 8 } } as const;

test("a token's decimals come from its contract, not from the indexing service", async () => {
  const { address, id } = createHolder(ZUN, 'token');
  await injectFault({ path: '/lodan/*', ...wrongDecimals });
  expect(await readBalanceDecimals(ZUN, address)).toEqual([6]);
  expect(await network(ZUN).getDecimals(id, address)).toBe(6);
});

test('getDecimals returns nothing when two responses about an asset differ', async () => {
  const { address, id } = createHolder('algorand-mainnet', 'asset');
  await injectFault({ path: `*/v2/assets/${id}`, ...wrongDecimals, times: 1 });
  const getDecimals = () => network('algorand-mainnet').getDecimals(id, address);
  expect(await readBalanceDecimals('algorand-mainnet', address)).toEqual([8]);
  expect(await getDecimals()).toBeUndefined();
  expect(await readBalanceDecimals('algorand-mainnet', address)).toEqual([6]);
  expect(await getDecimals()).toBe(6);
});

test("a node's wrong decimals of a bridged asset are not used", async () => {
  const { address } = createHolder('algorand-mainnet', USDC);
  await injectFault({ path: `*/v2/assets/${USDC}`, ...wrongDecimals });
  expect(await readBalanceDecimals('algorand-mainnet', address)).toEqual([6]);
  expect(await network('algorand-mainnet').getDecimals(USDC, address)).toBeUndefined();
});

test('wrong decimals from a stored balance are corrected', async () => {
  const { address, id } = createHolder('algorand-mainnet', 'asset');
  const { seedAssetParameters } = await import('./assetParameters');
  const row = { assetId: id, amount: 40_000_000n, decimals: 8, unitName: 'THG' };
  seedAssetParameters('algorand-mainnet', { ...row, assetType: 'asa' });
  // The balance doesn't wait for the correction, so only a later one has it
  while ((await readBalanceDecimals('algorand-mainnet', address))[0] !== 6);
});

test('of a thousand assets from a stored balance, only one is fetched again with each balance', async () => {
  const { seedAssetParameters, readAssetParameters } = await import('./assetParameters');
  const { openConnection } = await import('./connection');
  const ids = Array.from({ length: 1000 }, (_, i) => 5_000_000 + i);
  for (const assetId of ids) {
    const row = { assetId, amount: 1n, decimals: 0, unitName: '', assetType: 'asa' } as const;
    seedAssetParameters('algorand-mainnet', row);
  }
  const fetch = jest.spyOn(globalThis, 'fetch');
  const read = await readAssetParameters(openConnection('algorand-mainnet'), ids);
  expect(read.size).toBe(1000);
  // Nobody else waits for the request, which fails: the node doesn't know these assets
  while (jest.mocked(console.error).mock.calls.length === 0) await wait(0);
  expect(fetch).toHaveBeenCalledTimes(1);
});

test('getDecimals returns nothing when neither the node nor the contract gives the decimals', async () => {
  const { address, id } = createHolder(ZUN, 'token');
  await injectFault({ path: '/zun/algod/v2/transactions/simulate', kind: 'status', status: 500 });
  expect(await network(ZUN).getDecimals(id, address)).toBeUndefined();
  expect(await network(ZUN).getDecimals(999_999_999, address)).toBeUndefined();
  expect(await network(ZUN).getDecimals(0, address)).toBe(6);
});
