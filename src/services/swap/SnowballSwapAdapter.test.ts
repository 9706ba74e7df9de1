/*
 * Checks how the adapter cleans up the provider's data, using small fake clients in place of the
 * HTTP one. The cases cover malformed tokens, symbols that imitate known ones, and pool fields of
 * the wrong type.
 */
import type { SnowballApiService } from './SnowballApiService';
import { SnowballSwapAdapter } from './SnowballSwapAdapter';

/**
 * The cast lets a test supply only the methods it needs.
 */
const adapterFor = (client: object) => new SnowballSwapAdapter(client as SnowballApiService);

test('tokens with invalid decimals or ids are left out, and names of other types become strings', async () => {
  // The third row expands to five tokens, one for each kind of invalid decimals; 1e9 is a whole
  // number, but too large. `tokens[2]` is the first of these, so the lookup by id has to refuse it
  // too.
  const tokens = [
    { id: 1, symbol: 420, name: null, decimals: 0, imageUrl: {}, logoURI: 'logo' },
    { id: 2, symbol: 'A', name: 'A', decimals: '6' },
    ...[undefined, null, -1, 1.5, 1e9].map((decimals) => ({ id: 3, symbol: 'B', decimals })),
    { id: NaN, symbol: 'C', decimals: 6 },
  ];
  const adapter = adapterFor({
    getTokens: async () => tokens,
    getTokenById: async () => tokens[2],
  });
  expect(await adapter.getTokens()).toEqual([
    { id: 1, symbol: '“420”', name: '', decimals: 0, logoUrl: 'logo' },
    { id: 2, symbol: 'A', name: 'A', decimals: 6 },
  ]);
  expect(await adapter.getTokenById(3)).toBeUndefined();
});

// The symbol aUSDC is accepted for two ids and gets the id appended for another one, while FERRY
// isn't reserved. The last symbol looks like ZUN but contains Greek letters.
test.each([
  [0, 'ZUN', 'ZUN'],
  [302190, 'aUSDC', 'aUSDC'],
  [395614, 'aUSDC', 'aUSDC'],
  [12345, 'FERRY', 'FERRY'],
  [12345, 'aUSDC', 'aUSDC #12345'],
  [12345, 'ΖUΝ', 'ΖUΝ #12345'],
])('token %d, listed as %s and verified by the provider, is shown as %s', async (...row) => {
  const [id, symbol, shown] = row;
  const getTokens = async () => [{ id, symbol, name: symbol, decimals: 6, verified: true }];
  const [token] = await adapterFor({ getTokens }).getTokens();
  // A symbol that had to be changed also loses the provider's verification.
  expect(token).toMatchObject({ symbol: shown, verified: symbol === shown });
});

test('the fields of a pool are converted to strings', async () => {
  const getQuote = async () => ({
    quote: { outputAmount: 2, minimumOutputAmount: 1 },
    route: { type: 'direct', pools: [{ poolId: 7, dex: 8, inputAmount: 9 }] },
    unsignedTransactions: [],
  });
  const request = { inputTokenId: 0, outputTokenId: 1, amount: '9', userAddress: 'A' };
  expect((await adapterFor({ getQuote }).getQuote(request)).route.pools).toEqual([
    { poolId: '7', dex: '8', inputAmount: '9', outputAmount: '0' },
  ]);
});
