import { createAsset, fund, giveAsset } from '~/devnet/actions';
import { mintToken } from '~/devnet/contractActions';
import type { NetworkKey } from '~/devnet/networks';
import { person, type Person } from '~/devnet/people';
import { createPool } from '~/devnet/swaps/pools';
import { networkIds, swapsOnDevnet } from '~/tests/support/swapsOnDevnet';

const { running, injectFault, loseFirstRequests, quote, execute, getBalance, control } =
  swapsOnDevnet();
const [alice, dave] = [person('alice'), person('dave')];
const [AUSDC, POW, UNIT, DUST, FERRY] = [302190, 40152679, 420069, 40200001, 40300001];
const [USDC, GEMS, BLAPU] = [31566704, 230946361, 401752010];

const PIECE = 40500004;

/** Runs before the lists of tokens are requested */
beforeAll(() => {
  for (const chain of Object.values(running.devnet.world.chains)) {
    createAsset(chain, { id: PIECE, name: 'Piece', decimals: 0, total: 10n ** 9n });
    createPool(chain, 'tide', [
      [0, 10n ** 12n],
      [PIECE, 20_000n],
    ]);
  }
});

// The last column: the fees and deposits of the swap in coins, including the fee of one guard
test.each<[string, NetworkKey, Person, number, number, bigint, string, number, bigint]>([
  ['coins for an asset', 'zun', alice, 0, AUSDC, 100_000_000n, 'direct', 1, 4000n],
  ['a large amount, split over two pools', 'zun', alice, AUSDC, 0, 50_000_000n, 'direct', 2, 4000n],
  [
    '18 decimals, with the coin in between',
    'zun',
    alice,
    DUST,
    POW,
    10n ** 23n + 1n,
    'multi-hop',
    2,
    0n,
  ],
  ['coins for a first ARC-200', 'zun', dave, 0, UNIT, 5_000_000n, 'direct', 1, 33_500n],
  ['a first asset, after opt-ins', 'algorand', dave, 0, USDC, 10_000_000n, 'direct', 1, 6000n],
  ['an asset for another', 'algorand', alice, GEMS, USDC, 500_000_000n, 'multi-hop', 2, 0n],
])(
  '%s: exactly the requested amount is sold, and the quoted amount is received',
  async (...row) => {
    const [, network, who, from, to, amount, type, totalPools, cost] = row;
    const holdings = () => [from, to].map((id) => getBalance(network, who, id));
    const [soldBefore, boughtBefore] = holdings();
    const offer = await quote(network, who, from, to, amount);
    expect(offer.route).toMatchObject({ type, totalPools });
    expect(BigInt(offer.minimumOutputAmount)).toBe((BigInt(offer.outputAmount) * 995n) / 1000n);

    await execute(network, who, offer);
    expect(holdings()).toEqual([
      soldBefore! - amount - (from === 0 ? cost : 0n),
      boughtBefore! + BigInt(offer.outputAmount) - (to === 0 ? cost : 0n),
    ]);
  },
);

describe.each([
  ['zun', AUSDC, FERRY, 0.0042],
  ['algorand', USDC, BLAPU, 0.21],
] as const)('on %s', (network, usd, withoutPool, price) => {
  test('the rate is in whole tokens, and two equal quotes can both be executed', async () => {
    const getQuote = () => quote(network, alice, 0, usd, 1_000_000n);
    const offers = await Promise.all([getQuote(), getQuote()]);
    expect(offers[0].rate! / price).toBeCloseTo(1, 1);
    for (const offer of offers) await execute(network, alice, offer);
  });

  test('a swap fails without any change if the price has moved beyond the tolerance', async () => {
    const offer = await quote(network, alice, 0, usd, 1_000_000n);
    const before = getBalance(network, alice, 0);
    await control('pools', { network, token: usd, factor: 1.01 });
    await expect(execute(network, alice, offer)).rejects.toThrow('less than the minimum');
    expect(getBalance(network, alice, 0)).toBe(before);
  });

  test('a token without a pool has no route', () =>
    expect(quote(network, alice, 0, withoutPool, 1_000_000n)).rejects.toThrow('No route found'));
});

test('almost all coins can be sold, if enough is left for the fees of the swap and its simulation', async () => {
  const { zun } = running.devnet.world.chains;
  const { ledger } = zun;
  const seller = person('a seller');
  fund(zun, seller.address, 50_000_000n);
  mintToken(zun, UNIT, seller.address, 1n); // the first tokens would cost more
  const remaining = ledger.minBalance(seller.address) + 200_000n;
  const maximum = ledger.balance(seller.address) - remaining;
  // Leaves enough for the provider's transactions, but not for the guard
  const tooMuch = maximum + 200_000n - 3_000n;
  await expect(quote('zun', seller, 0, UNIT, tooMuch)).rejects.toThrow('lacks 0.001 ZUN');
  await execute('zun', seller, await quote('zun', seller, 0, UNIT, maximum));
  expect(getBalance('zun', seller, 0)).toBeLessThan(remaining);
});

test.each([
  ['zun', 1, 51_000_000n],
  ['zun', 2, 103_000_000n],
  ['algorand', 2, 155_000_000n],
] as const)(
  'on %s, %d of a token without decimals are bought, or none',
  async (network, count, amount) => {
    const before = getBalance(network, alice, PIECE) ?? 0n;
    const offer = await quote(network, alice, 0, PIECE, amount);
    expect([offer.outputAmount, offer.minimumOutputAmount]).toEqual([`${count}`, `${count}`]);
    // The provider itself would now deliver one fewer
    await control('pools', { network, token: PIECE, factor: 1.04 });
    const refusal = await execute(network, alice, offer).catch(String);
    expect(refusal).toContain('underflow');
    const { explainSwapRefusal } = await import('./simulation');
    const helps = 'a higher one helps. Nothing was sent.';
    expect(explainSwapRefusal(String(refusal), undefined, offer).endsWith(helps)).toBe(count > 1);
    await control('pools', { network, token: PIECE, factor: 1 / 1.04 });
    await execute(network, alice, offer);
    expect(getBalance(network, alice, PIECE)).toBe(before + BigInt(count));
  },
);

test('a first ARC-200 token for an asset: the coins that are missing are named, all at once', async () => {
  const { ledger } = running.devnet.world.chains.zun;
  const buyer = person('erin');
  giveAsset(running.devnet.world.chains.zun, AUSDC, buyer.address, 10_000_000n);
  const setSpareCoins = (spare: bigint) => {
    ledger.changeAccount(buyer.address, { balance: ledger.minBalance(buyer.address) + spare });
    ledger.journal.commit();
  };
  const cost = 33_500n; // for the token's box, and the fees of three transactions and the guard
  for (const spare of [0n, 5_000n, 29_000n, cost - 1n]) {
    setSpareCoins(spare);
    const missing = Number(cost - spare) / 1e6;
    await expect(quote('zun', buyer, AUSDC, UNIT, 1_000_000n)).rejects.toThrow(
      `lacks ${missing} ZUN`,
    );
  }
  setSpareCoins(cost);
  await execute('zun', buyer, await quote('zun', buyer, AUSDC, UNIT, 1_000_000n));
});

test('an equal swap, just made on another phone, is reported as such and not as an attack by the provider', async () => {
  const prepare = () => quote('zun', alice, 0, AUSDC, 1_000_000n, {}, '1 ZUN for aUSDC');
  await execute('zun', alice, await prepare());
  await expect(prepare()).rejects.toThrow(/^An equal one seems to have been sent/);
});

test.each([AUSDC, UNIT])(
  'wrong decimals from the provider for token %d are refused',
  async (id) => {
    await injectFault({ path: '/lodan/*', kind: 'status', status: 400 }); // the decimals are read from the chain instead
    await expect(quote('zun', alice, 0, id, 1_000_000n, { output: 2 })).rejects.toThrow(
      'another amount than is shown',
    );
    await expect(quote('zun', alice, id, 0, 1_000_000n, { input: 9 })).rejects.toThrow(
      'another amount than you entered',
    );
  },
);

test('a swap is refused if the decimals of a token can’t be read', async () => {
  await injectFault({ path: '*/v2/assets/*', kind: 'status', status: 500 });
  await expect(quote('zun', alice, 0, POW, 1_000_000n)).rejects.toThrow('nobody can tell');
});

test('a provider may use a transaction of an earlier swap again', async () => {
  const [earlier, later] = [
    await quote('zun', alice, 0, AUSDC, 1_000_000n),
    await quote('zun', alice, 0, AUSDC, 1_000_000n),
  ];
  const unsignedTransactions = [earlier, later, later].map(
    (offer, i) => offer.unsignedTransactions[i]!,
  );
  await execute('zun', alice, earlier);
  const { SwapService } = await import('./SwapService');
  jest
    .spyOn(SwapService.getProvider(networkIds.zun), 'getQuote')
    .mockResolvedValueOnce({ ...later, unsignedTransactions });
  await execute('zun', alice, await quote('zun', alice, 0, AUSDC, 1_000_000n));
});

test.each([
  ['zun', '/snowball/quote', AUSDC],
  ['algorand', '/deflex/fetchQuote', USDC],
  ['algorand', '/deflex/fetchExecuteSwapTxns', USDC],
] as const)('on %s an error of %s is explained to the user', async (network, path, usd) => {
  const { explainQuoteFailure } = await import('./explainQuoteFailure');
  const explainError = async (message: string) => {
    await injectFault({ path, kind: 'status', status: 400, message, times: 1 });
    return quote(network, alice, 0, usd, 1_000_000n).then(String, explainQuoteFailure);
  };
  expect(await explainError('Too little')).toBe('The swap provider says: “Too little”');
  expect(await explainError('')).toMatch(/^The swap provider gave no quote/);
});

test.each([
  ['zun', AUSDC],
  ['algorand', USDC],
] as const)('on %s a swap can be signed although requests were lost', async (network, usd) => {
  loseFirstRequests();
  await expect(quote(network, alice, 0, usd, 10_000_000n)).resolves.toBeDefined();
});

test('without the asset list, a quote has no rate', async () => {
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

test('a wrapped token is not listed, but can be found by its id', async () => {
  const provider = (await import('./SwapService')).SwapService.getProvider('zun-mainnet');
  expect((await provider.getTokens()).map(({ id }) => id)).not.toContain(413153);
  expect(await provider.getTokenById(413153)).toMatchObject({ id: 413153, symbol: 'aAlgo' });
  expect(await provider.isTokenSwappable(413153)).toBe(true);
  expect(await provider.isTokenSwappable(302193)).toBe(false);
});
