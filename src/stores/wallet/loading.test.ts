import { balanceOf } from '~/tests/support/walletFixture';
import type { AssetBalance } from '@/services/network/types';
import { mergeBalance } from './loading';

/** Assets as pairs of id and amount. */
const balance = (amount: bigint, ...assets: [number, bigint][]) =>
  balanceOf(
    'A',
    amount,
    assets.map(([assetId, amount]): AssetBalance => ({
      assetId,
      amount,
      decimals: 0,
      assetType: 'asa',
    })),
  );
const current = balance(5n, [1, 10n], [2, 20n]);

test.each([
  ['only the coins changed', balance(6n, [1, 10n], [2, 20n]), [1, 2]],
  ['an amount changed', balance(5n, [1, 10n], [2, 21n]), [1]],
  ['the order changed', balance(5n, [2, 20n], [1, 10n]), [2, 1]],
  ['the last asset is gone', balance(5n, [1, 10n]), [1]],
  ['an asset is new', balance(5n, [3, 10n], [1, 10n], [2, 20n]), [1, 2]],
])('when %s, unchanged assets keep their identity', async (_, next, keptIds) => {
  const merged = await mergeBalance(current, next);
  expect(merged).toEqual(next);
  const kept = merged.assets.filter((row) => current.assets.includes(row));
  expect(kept.map(({ assetId }) => assetId)).toEqual(keptIds);
});

test('an equal balance keeps its identity', async () => {
  expect(await mergeBalance(current, balance(5n, [1, 10n], [2, 20n]))).toBe(current);
});
