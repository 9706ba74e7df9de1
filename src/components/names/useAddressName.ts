import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import { useRecipientProfile } from './useRecipientProfile';

/** The address's name in the network's name service, once and if it is known. */
export function useAddressName(address: string, networkId: NetworkId): string | undefined {
  const hasNames = getNetworkConfig(networkId).features.ilumo;
  return useRecipientProfile(hasNames ? address : '').profile?.name || undefined;
}
