import { IlumoService } from '@/services/network/names/ilumo';
import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import { useRecipientProfile } from './useRecipientProfile';

const hasNames = (networkId: NetworkId) => getNetworkConfig(networkId).features.ilumo;

/** The registered name of an address. Undefined while it is loading, or if there is none. */
export function useAddressName(address: string, networkId: NetworkId): string | undefined {
  return useRecipientProfile(hasNames(networkId) ? address : '').profile?.name || undefined;
}

/** For lists whose rows use `useAddressName`: it asks for all names at once, before each row asks for its own. */
export function loadAddressNames(addresses: string[], networkId: NetworkId): void {
  const ilumo = IlumoService.getInstance();
  if (hasNames(networkId)) void ilumo.withServiceEnabled(() => ilumo.getNames(addresses));
}
