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
  /** From the chain, for assets and ARC-200 tokens. */
  parameters: ReadonlyMap<number, AssetParameters>;
  lodanRows: readonly LodanAccountAsset[];
  /** USD prices of one whole token, on networks where `lodanRows` have none. */
  prices?: ReadonlyMap<number, number>;
}

/** Combines the sources to one row for each asset, in the node's order, and then one for each ARC-200 token. */
export async function buildAssetRows(sources: AssetSources): Promise<AssetBalance[]> {
  const { networkId, holdings, lodanRows } = sources;
  const heldIds = new Set(holdings.map(({ assetId }) => assetId));
  // Ignore tokens that claim the id of an asset: only the node decides which assets an account holds
  const isAsset = (id: number) =>
    heldIds.has(id) || findBridgedToken(networkId, id)?.assetType === 'asa';
  const assets = new Map<number, LodanAccountAsset>();
  const tokens = new Map<number, AssetBalance>(); // a token can be on two pages if the list changes meanwhile
  for (const row of lodanRows) {
    const { assetType, contractId, balance } = row;
    if (assetType !== 'arc200') assets.set(contractId, row);
    else if (!isAsset(contractId))
      tokens.set(contractId, buildRow(contractId, BigInt(balance || 0), 'arc200', sources, row));
  }
  const rows = await processInChunks(holdings, ({ assetId, amount }) =>
    buildRow(assetId, amount, 'asa', sources, assets.get(assetId)),
  );
  return rows.concat([...tokens.values()]);
}

function buildRow(
  assetId: number,
  amount: bigint,
  assetType: AssetBalance['assetType'],
  { networkId, parameters, prices }: AssetSources,
  row?: LodanAccountAsset,
): AssetBalance {
  const onChain = parameters.get(assetId);
  const decimals =
    onChain?.decimals ?? findBridgedToken(networkId, assetId)?.decimals ?? row?.decimals;
  const price = prices?.get(assetId) ?? 0;
  return {
    assetId,
    amount,
    // Without decimals the value can't be calculated
    ...(isValidDecimals(decimals)
      ? { decimals, usdValue: price > 0 ? price.toFixed(6) : row?.usdValue }
      : { decimals: 0, decimalsUnknown: true }),
    name: onChain && assetType === 'asa' ? onChain.name : row?.name,
    unitName: onChain?.unitName,
    symbol: row?.symbol,
    imageUrl: row?.imageUrl,
    verified: row?.verified,
    assetType,
    contractId: row?.contractId,
  };
}
