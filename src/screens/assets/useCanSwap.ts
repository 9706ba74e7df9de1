import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { NetworkId } from '@/services/network/networks';
import { SwapService } from '@/services/swap/SwapService';
import { useIsSwapEnabled } from '@/stores/experimentalStore';

/** Returns whether a token can be swapped. Only the provider on the Zun network knows which tokens it supports. */
export function useCanSwap(assetId: number, networkId: NetworkId): boolean {
  const isAvailable = useIsSwapEnabled() && SwapService.isSwapAvailable(networkId);
  const hasTokenList = isAvailable && networkId === NetworkId.ZUN_MAINNET;
  const { data } = useDebouncedQuery(hasTokenList ? String(assetId) : undefined, async () => ({
    isListed: await SwapService.getProvider(networkId).isTokenSwappable(assetId),
  }));
  return hasTokenList ? !!data?.isListed : isAvailable;
}
