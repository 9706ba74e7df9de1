import type { NetworkId } from '@/services/network/networks';
import type {
  MultiNetworkAssetBalance,
  MultiNetworkBalance,
  SourceBalance,
} from '@/services/network/types';
import type { AssetRouteParams } from '@/navigation/routes';

type AssetParams = Pick<AssetRouteParams, 'assetId' | 'mappingId' | 'networkId'>;

/** Finds the row of the merged balance for a route. Without a network, the id may match a token on either network. */
export function findRow(
  balance: MultiNetworkBalance | undefined,
  { assetId, mappingId, networkId }: AssetParams,
): MultiNetworkAssetBalance | undefined {
  const family = mappingId && balance?.assets.find((row) => row.mappingId === mappingId);
  return (
    family ||
    balance?.assets.find(({ sourceBalances }) =>
      sourceBalances.some(
        (source) =>
          source.balance.assetId === assetId && (!networkId || source.networkId === networkId),
      ),
    )
  );
}

/** The account's balance of an asset on one network. */
export function findSourceBalance(
  balance: MultiNetworkBalance | undefined,
  assetId: number,
  networkId: NetworkId,
): SourceBalance | undefined {
  return balance?.assets
    .flatMap(({ sourceBalances }) => sourceBalances)
    .find((source) => source.networkId === networkId && source.balance.assetId === assetId);
}
