import { fund, rekey } from '~/devnet/actions';
import { person } from '~/devnet/people';
import { giveManyAssets } from '~/devnet/seed/manyAssets';
import { walletOnDevnet } from '~/tests/support/walletOnDevnet';
import type { AuthAccountDiscoveryService } from './AuthAccountDiscoveryService';

const { running, account, injectFault } = walletOnDevnet('mine');
const [first, second] = [person('ledger 0').address, person('ledger 1').address];
let service: AuthAccountDiscoveryService;

/** Creates accounts with these names, rekeyed to one address. */
function createRekeyed(network: 'zun' | 'algorand', names: string[], to: string): string[] {
  const chain = running.devnet.world.chains[network];
  return names.map((name) => {
    const { address } = person(name);
    fund(chain, address, 2_000_000n);
    rekey(chain, address, to);
    return address;
  });
}
const addresses = (accounts: { address: string }[]) => accounts.map(({ address }) => address);

beforeAll(async () => {
  const module = await import('./AuthAccountDiscoveryService');
  service = module.authAccountDiscoveryService;
  createRekeyed('zun', ['vault', 'mine'], first);
  createRekeyed('algorand', ['vault'], first);
  createRekeyed(
    'algorand',
    Array.from({ length: 101 }, (_, i) => `pocket ${i}`),
    second,
  );
});

test('finds the accounts of both networks on all pages, in the order of the request', async () => {
  const found = await service.discoverAuthAccounts({ ledgerAddresses: [second, first] });
  expect(found).not.toHaveProperty('errors');
  expect(found.totalFound).toBe(104);
  expect(addresses(found.zunAccounts).sort()).toEqual(
    [person('vault').address, person('mine').address].sort(),
  );
  expect(new Set(addresses(found.algorandAccounts)).size).toBe(102);
  expect(found.authAccounts.at(-1)).toEqual({
    address: person('vault').address,
    authAddress: first,
    networkId: 'algorand-mainnet',
    networkName: 'Algorand',
    balance: 1_999_000n,
    minBalance: 100_000n,
    assetCount: 0,
    firstSeen: expect.any(Number),
    existsInWallet: false,
  });
});

test('finds an account with more assets than indexers list', async () => {
  const { world } = running.devnet;
  const ledgerAddress = person('ledger 2').address;
  const [hoard] = createRekeyed('zun', ['hoard'], ledgerAddress);
  giveManyAssets(world, world.chains.zun, hoard!, 1001);
  const found = await service.discoverAuthAccounts({ ledgerAddresses: [ledgerAddress] });
  expect(found.authAccounts).toEqual([
    expect.objectContaining({ address: hoard, assetCount: 1001 }),
  ]);
});

test("marks the wallet's own accounts, or leaves them out", async () => {
  const ask = async (includeExisting?: boolean) => {
    const { authAccounts } = await service.discoverAuthAccounts({
      ledgerAddresses: [first],
      networks: ['zun-mainnet'],
      includeExisting,
    });
    return authAccounts.filter(({ address }) => address === person('mine').address);
  };
  expect(await ask()).toEqual([
    expect.objectContaining({ existsInWallet: true, accountId: account('mine').id }),
  ]);
  expect(await ask(false)).toEqual([]);
});

test('returns the accounts found before a search failed, and its error', async () => {
  const path = '/algorand/indexer/v2/accounts';
  await injectFault({ path, kind: 'slow', ms: 0, times: 1 });
  await injectFault({ path, kind: 'status', status: 429 });
  const found = await service.discoverAuthAccounts({ ledgerAddresses: [second] });
  expect(found.algorandAccounts).toHaveLength(100);
  expect(found.errors).toEqual([
    {
      networkId: 'algorand-mainnet',
      ledgerAddress: second,
      error: 'Rate limit exceeded. Please try again in a moment.',
      code: 'NETWORK_SEARCH_FAILED',
    },
  ]);
});

test.each([
  [[], 'At least one Ledger address is required'],
  [[first, 'NOT AN ADDRESS'], 'Invalid Algorand address: NOT AN ADDRESS'],
])('rejects the invalid addresses %j without any request', async (ledgerAddresses, message) => {
  const fetch = jest.spyOn(globalThis, 'fetch');
  await expect(service.discoverAuthAccounts({ ledgerAddresses })).rejects.toThrow(message);
  expect(fetch).not.toHaveBeenCalled();
});

test('reads incomplete rows, and skips rows without a valid address', async () => {
  const read = (row: object) =>
    service.parseIndexerAccount(row, first, 'zun-mainnet', 'Zun Network');
  await injectFault({ path: '/zun/indexer/v2/accounts/*', kind: 'status', status: 500 });
  expect(await read({ address: second })).toMatchObject({
    balance: 0n,
    minBalance: 0n,
    assetCount: 0,
    firstSeen: undefined,
  });
  expect(await read({ address: `${second.slice(1)}A` })).toBeUndefined();
  expect(await read({})).toBeUndefined();
});
