import { NetworkBadges } from '@/components/networks/NetworkBadges';
import { useAvailableNetworks, useCurrentNetwork } from '@/stores/networkStore';
import { useIsMultiNetworkView } from '@/stores/walletStore';

/** The networks whose assets the home screen shows. */
export function NetworkIndicator() {
  const current = useCurrentNetwork();
  const available = useAvailableNetworks();
  return <NetworkBadges networks={useIsMultiNetworkView() ? available : [current]} />;
}
