import type { LodanAccountAsset } from '@/services/network/api/lodanTypes';
import type { NetworkId } from '@/services/network/networks';
import type { NodeAccount } from '@/services/network/node/accounts';
import type { AssetParameters } from '@/services/network/node/tokenParameters';
import { findBridgedToken } from '@/services/network/tokens/bridgedTokens';
import type { AssetBalance } from '@/services/network/types';
import { processInChunks } from '@/utils/async/processInChunks';
import { isValidDecimals } from '@/utils/numbers/decimalAmount';

export interface AssetSources {
  networkId: NetworkId;
  holdings: NodeAccount['holdings'];
  /** What the chain says, also of ARC-200 tokens. */
  parameters: ReadonlyMap<number, AssetParameters>;
  lodanRows: readonly LodanAccountAsset[];
  /** USD for a whole token, where the rows of the indexing service have none. */
  prices?: ReadonlyMap<number, number>;
}

/** All that is known of an account's assets: the node's in its order, then the ARC-200 tokens. */
export async function buildAssetRows(sources: AssetSources): Promise<AssetBalance[]> {
  const { networkId, holdings, lodanRows } = sources;
  const held = new Set(holdings.map(({ assetId }) => assetId));
  // The node tells what is held of assets: no token may take the place of one
  const isAsset = (id: number) =>
    held.has(id) || findBridgedToken(networkId, id)?.assetType === 'asa';
  const assets = new Map<number, LodanAccountAsset>();
  const tokens: AssetBalance[] = [];
  for (const row of lodanRows) {
    const { assetType, contractId, balance } = row;
    if (assetType !== 'arc200') assets.set(contractId, row);
    else if (!isAsset(contractId))
      tokens.push(buildRow(contractId, BigInt(balance || 0), 'arc200', sources, row));
  }
  const rows = await processInChunks(holdings, ({ assetId, amount }) =>
    buildRow(assetId, amount, 'asa', sources, assets.get(assetId)),
  );
  return rows.concat(tokens);
}

function buildRow(
  assetId: number,
  amount: bigint,
  assetType: AssetBalance['assetType'],
  { networkId, parameters, prices }: AssetSources,
  row?: LodanAccountAsset,
): AssetBalance {
  const known = parameters.get(assetId);
  const decimals =
    known?.decimals ?? findBridgedToken(networkId, assetId)?.decimals ?? row?.decimals;
  const price = prices?.get(assetId) ?? 0;
  return {
    assetId,
    amount,
    // Without decimals a holding has no value
    ...(isValidDecimals(decimals)
      ? { decimals, usdValue: price > 0 ? price.toFixed(6) : row?.usdValue }
      : { decimals: 0, decimalsUnknown: true }),
    name: known && assetType === 'asa' ? known.name : row?.name,
    unitName: known?.unitName,
    symbol: row?.symbol,
    imageUrl: row?.imageUrl,
    verified: row?.verified,
    assetType,
    contractId: row?.contractId,
  };
}
