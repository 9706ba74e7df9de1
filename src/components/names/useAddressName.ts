import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import { useRecipientProfile } from './useRecipientProfile';

/** The registered name of an address. Undefined while it is loading, or if there is none. */
export function useAddressName(address: string, networkId: NetworkId): string | undefined {
  const hasNames = getNetworkConfig(networkId).features.ilumo;
  return useRecipientProfile(hasNames ? address : '').profile?.name || undefined;
}
