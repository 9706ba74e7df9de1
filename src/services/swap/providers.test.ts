import type { NetworkKey } from '~/devnet/networks';
import { person, type Person } from '~/devnet/people';
import { networkIds, swapsOnDevnet } from '~/tests/support/swapsOnDevnet';

jest.setTimeout(30_000); // a swap is dozens of requests
const { running, injectFault, quote, execute, getBalance, control } = swapsOnDevnet();
const [alice, dave] = [person('alice'), person('dave')];
const [AUSDC, POW, UNIT, DUST, FERRY] = [302190, 40152679, 420069, 40200001, 40300001];
const [USDC, GEMS, BLAPU] = [31566704, 230946361, 401752010];

// The last column: what the swap costs in coins besides, in deposits and fees. One is for the promise to be kept
test.each<[string, NetworkKey, Person, number, number, bigint, string, number, bigint]>([
  ['coins for an asset', 'zun', alice, 0, AUSDC, 100_000_000n, 'direct', 1, 4000n],
  ['much of an asset, split', 'zun', alice, AUSDC, 0, 50_000_000n, 'direct', 2, 4000n],
  ['18 decimals, over the coin', 'zun', alice, DUST, POW, 10n ** 23n + 1n, 'multi-hop', 2, 0n],
  ['coins for a first ARC-200', 'zun', dave, 0, UNIT, 5_000_000n, 'direct', 1, 33_500n],
  ['a first asset, behind opt-ins', 'algorand', dave, 0, USDC, 10_000_000n, 'direct', 1, 6000n],
  ['an asset for another', 'algorand', alice, GEMS, USDC, 500_000_000n, 'multi-hop', 2, 0n],
])('%s: what was asked leaves and what was quoted arrives', async (...row) => {
  const [, network, who, from, to, amount, type, totalPools, cost] = row;
  const holdings = () => [from, to].map((id) => getBalance(network, who, id));
  const [had, hadBought] = holdings();
  const offer = await quote(network, who, from, to, amount);
  expect(offer.route).toMatchObject({ type, totalPools });
  expect(BigInt(offer.minimumOutputAmount)).toBe((BigInt(offer.outputAmount) * 995n) / 1000n);

  await execute(network, who, offer);
  expect(holdings()).toEqual([
    had! - amount - (from === 0 ? cost : 0n),
    hadBought! + BigInt(offer.outputAmount) - (to === 0 ? cost : 0n),
  ]);
});

describe.each([
  ['zun', AUSDC, FERRY, 0.0042],
  ['algorand', USDC, BLAPU, 0.21],
] as const)('on %s', (network, usd, withoutPool, price) => {
  test('the rate is in whole tokens, and equal quotes are two swaps', async () => {
    const ask = () => quote(network, alice, 0, usd, 1_000_000n);
    const offers = await Promise.all([ask(), ask()]);
    expect(offers[0].rate! / price).toBeCloseTo(1, 1);
    for (const offer of offers) await execute(network, alice, offer);
  });

  test('a price that moved beyond the tolerance changes nothing', async () => {
    const offer = await quote(network, alice, 0, usd, 1_000_000n);
    const before = getBalance(network, alice, 0);
    await control('pools', { network, token: usd, factor: 1.01 });
    await expect(execute(network, alice, offer)).rejects.toThrow('less than the minimum');
    expect(getBalance(network, alice, 0)).toBe(before);
  });

  test('a token without a pool has no route', () =>
    expect(quote(network, alice, 0, withoutPool, 1_000_000n)).rejects.toThrow('No route found'));
});

test('almost all coins can be sold: what is left pays for the swap and for trying it out', async () => {
  const { ledger } = running.devnet.world.chains.zun;
  const left = ledger.minBalance(dave.address) + 200_000n;
  const most = ledger.balance(dave.address) - left;
  // Enough for the provider's own transactions
  const tooMuch = most + 200_000n - 3_000n;
  await expect(quote('zun', dave, 0, UNIT, tooMuch)).rejects.toThrow('lacks 0.001 ZUN');
  await execute('zun', dave, await quote('zun', dave, 0, UNIT, most));
  expect(getBalance('zun', dave, 0)).toBeLessThan(left);
});

test('an equal swap, just made on another phone, is told as that and accuses no provider', async () => {
  const prepare = () => quote('zun', alice, 0, AUSDC, 1_000_000n, {}, '1 ZUN for aUSDC');
  await execute('zun', alice, await prepare());
  await expect(prepare()).rejects.toThrow(/^An equal one seems to have been sent/);
});

test.each([AUSDC, UNIT])('a provider may not divide token %d by itself', async (id) => {
  await injectFault({ path: '/lodan/*', kind: 'status', status: 400 }); // the chain itself knows
  await expect(quote('zun', alice, 0, id, 1_000_000n, { output: 2 })).rejects.toThrow(
    'another amount than is shown',
  );
  await expect(quote('zun', alice, id, 0, 1_000_000n, { input: 9 })).rejects.toThrow(
    'another amount than you entered',
  );
});

test('there is no swap while nobody can tell how a token is divided', async () => {
  await injectFault({ path: '*/v2/assets/*', kind: 'status', status: 500 });
  await expect(quote('zun', alice, 0, POW, 1_000_000n)).rejects.toThrow('nobody can tell');
});

test('what a provider hands out again is another transaction in the next swap', async () => {
  const [earlier, later] = [
    await quote('zun', alice, 0, AUSDC, 1_000_000n),
    await quote('zun', alice, 0, AUSDC, 1_000_000n),
  ];
  const unsignedTransactions = [earlier, ...[later, later]].map(
    (offer, i) => offer.unsignedTransactions[i]!,
  );
  await execute('zun', alice, earlier);
  const { SwapService } = await import('./SwapService');
  jest
    .spyOn(SwapService.getProvider(networkIds.zun), 'getQuote')
    .mockResolvedValueOnce({ ...later, unsignedTransactions });
  await execute('zun', alice, await quote('zun', alice, 0, AUSDC, 1_000_000n));
});

test('without the list of assets there is a quote, but no guessed rate', async () => {
  const { DeflexSwapService } = await import('./DeflexSwapService');
  await injectFault({ path: '/asa-list/*', kind: 'status', status: 503 });
  const provider = new DeflexSwapService();
  const request = {
    inputTokenId: 0,
    outputTokenId: USDC,
    amount: '1000000',
    userAddress: alice.address,
  };
  const offer = await provider.getQuote(request);
  expect(offer.rate).toBeUndefined();
  expect(BigInt(offer.minimumOutputAmount)).toBe((BigInt(offer.outputAmount) * 99n) / 100n);
  expect(await provider.getTokens()).toEqual([]);
});

test('a wrapped token is not listed, but found', async () => {
  const provider = (await import('./SwapService')).SwapService.getProvider('zun-mainnet');
  expect((await provider.getTokens()).map(({ id }) => id)).not.toContain(413153);
  expect(await provider.getTokenById(413153)).toMatchObject({ id: 413153, symbol: 'aAlgo' });
  expect(await provider.isTokenSwappable(413153)).toBe(true);
  expect(await provider.isTokenSwappable(302193)).toBe(false);
});
