import type { AccountBalance, AssetBalance } from '@/services/network/types';
import { maxAmount } from '@/screens/swap/form/maxAmount';
import { heldAmount, listTokens, searchTokens } from './tokenList';

const networkId = 'zun-mainnet';
const token = (id: number, symbol: string, decimals = 6) => ({
  id,
  symbol,
  name: `The ${symbol} token`,
  decimals,
});
const row = (assetId: number, amount: bigint, more: Partial<AssetBalance> = {}): AssetBalance => ({
  assetId,
  amount,
  decimals: 6,
  assetType: 'asa',
  ...more,
});
const balance: AccountBalance = {
  address: 'A',
  amount: 1_500_000n,
  minBalance: 400_000n,
  zunPrice: 2,
  rekeyInfo: { isRekeyed: false },
  assets: [row(11, 500n, { decimals: 0 }), row(12, 2_500_000n, { usdValue: '0.4' }), row(13, 0n)],
};
const offered = [
  token(14, 'ZUN'),
  token(13, 'abc'),
  token(11, 'TICKET', 0),
  token(12, 'LIED', 9),
  token(302190, 'aUSDC'),
  token(0, 'ZUN'),
];
const ids = (tokens: { id: number }[]) => tokens.map(({ id }) => id);

test.each([
  [{}, [0, 302190, 12, 11, 13, 14]],
  [{ ownedOnly: true }, [0, 12, 11]],
  [{ ownedOnly: true, excludeTokenId: 0 }, [12, 11]],
])('with %j the list is %j', (options, listed) => {
  expect(ids(listTokens(offered, balance, { networkId, ...options }))).toEqual(listed);
});

test("a token called ZUN is not the coin, and the chain's decimals replace the provider's", () => {
  const byId = (id: number) =>
    listTokens(offered, balance, { networkId }).find((one) => one.id === id);
  expect(byId(0)).toMatchObject({ balanceFormatted: '1.5', usdValue: '3.00' });
  expect(byId(14)).toMatchObject({ balance: '0' });
  expect(byId(12)).toMatchObject({ decimals: 6, balanceFormatted: '2.5', usdValue: '1.00' });
});

test.each([
  ['  ', ids(offered)],
  ['3021', [302190]],
  ['THE Tick', [11]],
])('the search "%s" finds %j', (search, found) => {
  expect(ids(searchTokens(offered, search))).toEqual(found);
});

test.each([
  ['held', 11, true, 500n],
  ['not held', 14, undefined, 0n],
  ['possibly held, as the ARC-200 balances could not be loaded', 14, true, undefined],
] as const)('the balance of a token that is %s', (_, id, lacksTokens, amount) => {
  expect(heldAmount({ ...balance, lacksTokens }, id)).toBe(amount);
});

test.each([
  ['a token', { inputId: 11 }, 500n],
  ['the coin, for a token that is held', { inputId: 0, outputId: 13 }, 1_000_000n],
  ['the coin, for a token that needs an opt-in', { inputId: 0, outputId: 14 }, 900_000n],
  ['the coin, without a token to receive', { inputId: 0 }, 900_000n],
])('the maximum amount of %s', (_, swap, max) => {
  expect(maxAmount(balance, { networkId, ...swap })).toBe(max);
});

test('an account below its minimum balance and fees can sell nothing', () => {
  expect(maxAmount({ ...balance, amount: 450_000n }, { networkId, inputId: 0 })).toBe(0n);
});
