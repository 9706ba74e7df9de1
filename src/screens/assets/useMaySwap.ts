import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { NetworkId } from '@/services/network/networks';
import { SwapService } from '@/services/swap/SwapService';
import { useIsSwapEnabled } from '@/stores/experimentalStore';

/** Whether to offer a swap of one token. Only the Zun network's provider is asked, and only while swapping is on. */
export function useMaySwap(assetId: number, networkId: NetworkId): boolean {
  const isAvailable = useIsSwapEnabled() && SwapService.isSwapAvailable(networkId);
  const isAsked = isAvailable && networkId === NetworkId.ZUN_MAINNET;
  const { data } = useDebouncedQuery(isAsked ? String(assetId) : undefined, async () => ({
    isListed: await SwapService.getProvider(networkId).isTokenSwappable(assetId),
  }));
  return isAsked ? !!data?.isListed : isAvailable;
}
