import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { TokenMappingService } from '@/services/network/tokens/tokenMapping';
import type { MultiNetworkBalance } from '@/services/network/types';
import { useMultiNetworkBalance } from '@/stores/walletStore';
import type { TransactionConfirmationRouteParams } from '@/navigation/routes';

type Transfer = Pick<
  TransactionConfirmationRouteParams,
  'assetId' | 'assetImageUrl' | 'mappingId' | 'fromAccount'
>;

/** The asset's image or, if it has none, that of its twin on the other network. */
export function useAssetImage(transfer: Transfer, networkId: NetworkId): string | undefined {
  const { assetId, assetImageUrl, mappingId, fromAccount } = transfer;
  const { balance } = useMultiNetworkBalance(fromAccount.id);
  const needsTwin = !assetImageUrl && mappingId && assetId;
  const { data } = useDebouncedQuery(
    needsTwin ? `${networkId} ${assetId}` : undefined,
    async () => ({
      imageUrl: await findTwinImage(transfer, networkId, balance),
    }),
  );
  return assetImageUrl ?? data?.imageUrl;
}

async function findTwinImage(
  { assetId, mappingId, fromAccount }: Transfer,
  networkId: NetworkId,
  balance: MultiNetworkBalance | undefined,
): Promise<string | undefined> {
  const mapping = TokenMappingService.getInstance().getMappingForToken(assetId!, networkId);
  if (!mapping) return undefined;
  const row = balance?.assets.find((asset) => asset.mappingId === mappingId && asset.imageUrl);
  if (row) return row.imageUrl;

  for (const twin of mapping.tokens) {
    if (twin.assetId === assetId && twin.networkId === networkId) continue;
    try {
      const network = NetworkService.getInstance(twin.networkId);
      const { assets } = await network.getAccountBalance(fromAccount.address);
      const held = assets.find((asset) => asset.assetId === twin.assetId);
      if (held?.imageUrl) return held.imageUrl;
    } catch (error) {
      console.error(
        `[TransactionConfirmation] Failed to fetch asset data from ${twin.networkId}:`,
        error,
      );
    }
  }
  return undefined;
}
