import { createAsset, fund, giveAsset } from '~/devnet/actions';
import { createToken, mintToken } from '~/devnet/contractActions';
import { person } from '~/devnet/people';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import type { NetworkId } from '@/services/network/networks';

const { running, injectFault } = networkOnDevnet();
const ZUN = 'zun-mainnet';
const USDC = 31566704;

const chainOf = (id: NetworkId) => running.devnet.world.chains[id === ZUN ? 'zun' : 'algorand'];
const network = (id: NetworkId) => running.NetworkService.getInstance(id);

let people = 0;
/** Somebody new, who has 40 whole units of something that is divided into a million parts each. */
function holder(networkId: NetworkId, kind: 'asset' | 'token' | typeof USDC) {
  const chain = chainOf(networkId);
  const { address } = person(`somebody ${people++}`);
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
const heldDecimals = async (networkId: NetworkId, address: string) => {
  const { assets } = await network(networkId).getAccountBalance(address);
  return assets.map(({ decimals }) => decimals);
};
const wrong = { kind: 'altered', fields: { decimals: 8 } } as const;

test("a contract tells its token's decimals, whatever the index says", async () => {
  const { address, id } = holder(ZUN, 'token');
  await injectFault({ path: '/lodan/*', ...wrong });
  expect(await heldDecimals(ZUN, address)).toEqual([6]);
  expect(await network(ZUN).getDecimals(id, address)).toBe(6);
});

test('two answers about an asset must agree before money depends on them', async () => {
  const { address, id } = holder('algorand-mainnet', 'asset');
  await injectFault({ path: `*/v2/assets/${id}`, ...wrong, times: 1 });
  const ask = () => network('algorand-mainnet').getDecimals(id, address);
  expect(await heldDecimals('algorand-mainnet', address)).toEqual([8]);
  expect(await ask()).toBeUndefined();
  expect(await heldDecimals('algorand-mainnet', address)).toEqual([6]);
  expect(await ask()).toBe(6);
});

test("what a node says of the bridge's assets is compared with what the app knows", async () => {
  const { address } = holder('algorand-mainnet', USDC);
  await injectFault({ path: `*/v2/assets/${USDC}`, ...wrong });
  expect(await heldDecimals('algorand-mainnet', address)).toEqual([6]);
  expect(await network('algorand-mainnet').getDecimals(USDC, address)).toBeUndefined();
});

test('what an earlier run was told wrongly is found out', async () => {
  const { address, id } = holder('algorand-mainnet', 'asset');
  const { seedAssetParameters } = await import('./assetParameters');
  const row = { assetId: id, amount: 40_000_000n, decimals: 8, unitName: 'THG' };
  seedAssetParameters('algorand-mainnet', { ...row, assetType: 'asa' });
  // Nobody waits for the answer: a later balance has it
  while ((await heldDecimals('algorand-mainnet', address))[0] !== 6);
});

test('of a thousand assets known from an earlier run, a few are asked for again', async () => {
  const { seedAssetParameters, readAssetParameters } = await import('./assetParameters');
  const { openConnection } = await import('./connection');
  const ids = Array.from({ length: 1000 }, (_, i) => 5_000_000 + i);
  for (const assetId of ids) {
    const row = { assetId, amount: 1n, decimals: 0, unitName: '', assetType: 'asa' } as const;
    seedAssetParameters('algorand-mainnet', row);
  }
  const ask = jest.spyOn(globalThis, 'fetch');
  const read = await readAssetParameters(openConnection('algorand-mainnet'), ids);
  expect(read.size).toBe(1000);
  expect(ask.mock.calls.length).toBeLessThan(20);
});

test('nobody guesses when neither the chain nor the contract answers', async () => {
  const { address, id } = holder(ZUN, 'token');
  await injectFault({ path: '/zun/algod/v2/transactions/simulate', kind: 'status', status: 500 });
  expect(await network(ZUN).getDecimals(id, address)).toBeUndefined();
  expect(await network(ZUN).getDecimals(999_999_999, address)).toBeUndefined();
  expect(await network(ZUN).getDecimals(0, address)).toBe(6);
});
