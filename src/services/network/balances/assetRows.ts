import type { NodeAccount } from '@/services/network/node/accounts';
import type { AssetParameters } from '@/services/network/node/assetParameters';
import type { LodanAccountAsset } from '@/services/network/api/lodanTypes';
import type { AssetBalance } from '@/services/network/types';
import { isDecimals } from '@/utils/numbers/decimalAmount';

export interface AssetSources {
  holdings: NodeAccount['holdings'];
  parameters: ReadonlyMap<number, AssetParameters>;
  lodanRows: readonly LodanAccountAsset[];
  /** USD for a whole token, where the rows of the indexing service have none. */
  prices?: ReadonlyMap<number, number>;
  /** Decimals from elsewhere, for an asset whose parameters could not be read. */
  knownDecimals: (assetId: number) => number | undefined;
}

/** All that is known of an account's assets: the node's in its order, then the ARC-200 tokens. */
export function describeAssets(sources: AssetSources): AssetBalance[] {
  let rows = describeHoldings(sources.holdings, sources.parameters);
  rows = mergeAssetsWithLodanData(rows, sources.lodanRows);
  if (sources.prices) rows = enhanceAssetsWithPricing(rows, sources.prices);
  return settleUnknownDecimals(rows, sources.knownDecimals);
}

function describeHoldings(
  holdings: NodeAccount['holdings'],
  parameters: ReadonlyMap<number, AssetParameters>,
): AssetBalance[] {
  return holdings.map(({ assetId, amount }) => {
    const known = parameters.get(assetId);
    return {
      assetId,
      amount,
      ...decimalsOf(known?.decimals),
      name: known?.name,
      unitName: known?.unitName,
      assetType: 'asa',
    };
  });
}

/** Adds what the indexing service knows of the node's assets, and after them its ARC-200 tokens. */
function mergeAssetsWithLodanData(
  rows: AssetBalance[],
  lodanRows: readonly LodanAccountAsset[],
): AssetBalance[] {
  const tokens: AssetBalance[] = [];
  const assets = new Map<number, LodanAccountAsset>();
  for (const row of lodanRows) {
    if (row.assetType === 'arc200') tokens.push(describeToken(row));
    else assets.set(row.contractId, row);
  }
  const enriched = rows.map((row) => {
    const known = assets.get(row.assetId);
    return known ? enrich(row, known) : row;
  });
  return [...enriched, ...tokens];
}

/** Sets the USD prices of whole tokens where they are known. */
function enhanceAssetsWithPricing(
  rows: AssetBalance[],
  prices: ReadonlyMap<number, number>,
): AssetBalance[] {
  return rows.map((row) => {
    const price = prices.get(row.assetId) ?? 0;
    return price > 0 ? { ...row, usdValue: price.toFixed(6) } : row;
  });
}

/** A last look for decimals that could not be read: without them a holding has no value. */
function settleUnknownDecimals(
  rows: AssetBalance[],
  knownDecimals: AssetSources['knownDecimals'],
): AssetBalance[] {
  return rows.map((row) => {
    if (!row.decimalsUnknown) return row;
    const found = decimalsOf(knownDecimals(row.assetId));
    return { ...row, ...found, usdValue: found.decimalsUnknown ? undefined : row.usdValue };
  });
}

function enrich(row: AssetBalance, known: LodanAccountAsset): AssetBalance {
  const { symbol, imageUrl, usdValue, verified, contractId } = known;
  const enriched = { ...row, symbol, imageUrl, usdValue, verified, contractId };
  return row.decimalsUnknown
    ? { ...enriched, name: known.name, ...decimalsOf(known.decimals) }
    : enriched;
}

function describeToken(row: LodanAccountAsset): AssetBalance {
  const { contractId, balance, name, symbol, imageUrl, usdValue, verified } = row;
  return {
    assetId: contractId,
    amount: BigInt(balance || 0),
    ...decimalsOf(row.decimals),
    name,
    symbol,
    imageUrl,
    usdValue,
    verified,
    assetType: 'arc200',
    contractId,
  };
}

function decimalsOf(
  decimals: number | undefined,
): Pick<AssetBalance, 'decimals' | 'decimalsUnknown'> {
  return isDecimals(decimals)
    ? { decimals, decimalsUnknown: undefined }
    : { decimals: 0, decimalsUnknown: true };
}
