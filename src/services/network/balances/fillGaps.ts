import type { AccountBalance, AssetBalance } from '@/services/network/types';

/** What a silent service would have said stays as it was last known: money must not seem to be gone. */
export function fillGaps(balance: AccountBalance, lastKnown?: AccountBalance): AccountBalance {
  const filled = lastKnown ? fillFrom(lastKnown, balance) : balance;
  return isTooSmall(filled, lastKnown) ? { ...filled, isIncomplete: true } : filled;
}

function fillFrom(lastKnown: AccountBalance, balance: AccountBalance): AccountBalance {
  const { lacksTokens, lacksPrices } = balance;
  if (!lacksTokens && !lacksPrices) return balance;
  const known = new Map(lastKnown.assets.map((row) => [row.assetId, row]));
  const fill = (row: AssetBalance): AssetBalance => {
    const old = known.get(row.assetId);
    if (!old || row.decimalsUnknown) return row;
    const { symbol, imageUrl, usdValue, verified, contractId } = old;
    return lacksTokens
      ? { ...row, symbol, imageUrl, usdValue, verified, contractId }
      : { ...row, usdValue: row.usdValue ?? usdValue };
  };
  const held = new Set(balance.assets.map(({ assetId }) => assetId));
  const tokens = lastKnown.assets.filter(
    ({ assetId, assetType }) => lacksTokens && assetType === 'arc200' && !held.has(assetId),
  );
  const filled = { ...balance, assets: [...balance.assets.map(fill), ...tokens] };
  for (const price of ['zunPrice', 'algoPrice'] as const) {
    if (lastKnown[price]) filled[price] ||= lastKnown[price];
  }
  return filled;
}

function isTooSmall(filled: AccountBalance, lastKnown: AccountBalance | undefined): boolean {
  const { lacksTokens, lacksPrices, lacksDetails, amount, zunPrice, algoPrice } = filled;
  if (lacksDetails) return true;
  if (lacksTokens && (!lastKnown || lastKnown.isIncomplete)) return true;
  return !!lacksPrices && amount > 0n && !(zunPrice || algoPrice);
}
