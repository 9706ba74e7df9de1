import type { AccountBalance, AssetBalance } from '@/services/network/types';

/**
 * Fills what is missing because a service failed with the last known values, so that tokens don't seem to be gone. Sets
 * `isIncomplete` if there are none.
 */
export function fillGaps(balance: AccountBalance, lastKnown?: AccountBalance): AccountBalance {
  const filled = lastKnown ? fillFrom(lastKnown, balance) : balance;
  return isTooSmall(filled, lastKnown) ? { ...filled, isIncomplete: true } : filled;
}

function fillFrom(lastKnown: AccountBalance, balance: AccountBalance): AccountBalance {
  const { lacksTokens, hasMoreTokens, lacksPrices } = balance;
  if (!lacksTokens && !lacksPrices) return balance;
  const known = new Map(lastKnown.assets.map((row) => [row.assetId, row]));
  const fill = (row: AssetBalance): AssetBalance => {
    const previous = known.get(row.assetId);
    if (!previous || row.decimalsUnknown) return row;
    const { symbol, imageUrl, usdValue, verified, contractId } = previous;
    if (lacksTokens && row.contractId === undefined)
      return { ...row, symbol, imageUrl, usdValue, verified, contractId };
    return lacksPrices ? { ...row, usdValue: row.usdValue ?? usdValue } : row;
  };
  const heldIds = new Set(balance.assets.map(({ assetId }) => assetId));
  // If the list always ends early, a token that is missing may have been sold long ago
  const keepsTokens = lacksTokens && !hasMoreTokens;
  const tokens = lastKnown.assets.filter(
    ({ assetId, assetType }) => keepsTokens && assetType === 'arc200' && !heldIds.has(assetId),
  );
  const filled = { ...balance, assets: [...balance.assets.map(fill), ...tokens] };
  for (const price of ['zunPrice', 'algoPrice'] as const) {
    if (lastKnown[price]) filled[price] ||= lastKnown[price];
  }
  return filled;
}

function isTooSmall(filled: AccountBalance, lastKnown: AccountBalance | undefined): boolean {
  const { lacksTokens, hasMoreTokens, lacksPrices, lacksDetails } = filled;
  const { amount, assets, zunPrice, algoPrice } = filled;
  if (hasMoreTokens || lacksDetails) return true;
  const isFirst = !lastKnown || lastKnown.isIncomplete;
  if (lacksTokens && isFirst) return true;
  if (!lacksPrices) return false;
  // Algorand's price can be known from another account, but not those of this account's assets
  const lacksAssetPrice = algoPrice && assets.some((row) => row.amount > 0n && !row.usdValue);
  return (amount > 0n && !(zunPrice || algoPrice)) || !!(isFirst && lacksAssetPrice);
}
