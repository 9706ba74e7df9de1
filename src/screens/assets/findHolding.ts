import type { NetworkId } from '@/services/network/networks';
import type {
  MultiNetworkAssetBalance,
  MultiNetworkBalance,
  SourceBalance,
} from '@/services/network/types';
import type { AssetRouteParams } from '@/navigation/routes';

type Wanted = Pick<AssetRouteParams, 'assetId' | 'mappingId' | 'networkId'>;

/** The row of the merged balance that a route means. An id alone can mean a token of either network. */
export function findRow(
  balance: MultiNetworkBalance | undefined,
  { assetId, mappingId, networkId }: Wanted,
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

/** What the account has of an asset on one network. */
export function findHolding(
  balance: MultiNetworkBalance | undefined,
  assetId: number,
  networkId: NetworkId,
): SourceBalance | undefined {
  return balance?.assets
    .flatMap(({ sourceBalances }) => sourceBalances)
    .find((source) => source.networkId === networkId && source.balance.assetId === assetId);
}
