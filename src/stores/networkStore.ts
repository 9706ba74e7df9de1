import { create } from 'zustand';

import {
  AVAILABLE_NETWORKS,
  DEFAULT_NETWORK_ID,
  NETWORK_CONFIGURATIONS,
  type NetworkConfig,
  type NetworkFeatures,
  type NetworkId,
} from '../services/network/networks';
import type { NetworkStatus } from '../services/network/types';

interface NetworkStore {
  currentNetwork: NetworkId;
  availableNetworks: readonly NetworkId[];
  networks: Readonly<Record<NetworkId, NetworkConfig>>;
  status: Record<NetworkId, NetworkStatus>;
  isSwitching: boolean;
  /** Takes the network chosen last; never fails. */
  initializeNetwork(): Promise<void>;
  switchNetwork(networkId: NetworkId): Promise<void>;
  /** Checks the current network, or the given one; never fails. */
  refreshNetworkStatus(networkId?: NetworkId): Promise<void>;
}

const unchecked: NetworkStatus = {
  isConnected: false,
  lastSync: 0,
  algodHeight: 0,
  indexerHealth: false,
};

export const useNetworkStore = create<NetworkStore>()(() => ({
  currentNetwork: DEFAULT_NETWORK_ID,
  availableNetworks: AVAILABLE_NETWORKS,
  networks: NETWORK_CONFIGURATIONS,
  status: Object.fromEntries(AVAILABLE_NETWORKS.map((id) => [id, unchecked])) as Record<
    NetworkId,
    NetworkStatus
  >,
  isSwitching: false,
  initializeNetwork: async () => {},
  switchNetwork: async () => {},
  refreshNetworkStatus: async () => {},
}));

const configOf = (state: NetworkStore) => state.networks[state.currentNetwork];

export const useCurrentNetwork = () => useNetworkStore((state) => state.currentNetwork);
export const useCurrentNetworkConfig = () => useNetworkStore(configOf);
export const useNetworkStatus = (networkId?: NetworkId) =>
  useNetworkStore((state) => state.status[networkId ?? state.currentNetwork]);
export const useIsNetworkSwitching = () => useNetworkStore((state) => state.isSwitching);
export const useAvailableNetworks = () => useNetworkStore((state) => state.availableNetworks);
export const useIsCurrentNetworkHealthy = () =>
  useNetworkStore(({ status, currentNetwork }) => {
    const { isConnected, indexerHealth } = status[currentNetwork];
    return isConnected && indexerHealth;
  });
export const useNetworkFeature = (feature: keyof NetworkFeatures) =>
  useNetworkStore((state) => configOf(state).features[feature]);
export const useIsLodanAvailable = () => useNetworkFeature('lodan');
export const useIsIlumoAvailable = () => useNetworkFeature('ilumo');
export const useIsArc200Available = () => useNetworkFeature('arc200');
export const useIsArc72Available = () => useNetworkFeature('arc72');
export const useIsPricingAvailable = () => useNetworkFeature('pricing');
