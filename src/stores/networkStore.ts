/*
 * Keeps the current network and the last known health of the available ones, in step with the node
 * service, the stored choice and the wallet store. A switch waits in a queue, moves the node
 * service, stores the choice and clears the wallet's single-network cache, and only then changes
 * what is shown. At start the stored choice is applied without being written again. Health checks
 * run outside the queue and are numbered, so an old result can't replace a newer one.
 */
import { create } from 'zustand';

import {
  AVAILABLE_NETWORKS,
  DEFAULT_NETWORK_ID,
  NETWORK_CONFIGURATIONS,
  type NetworkConfig,
  NetworkError,
  type NetworkFeatures,
  type NetworkId,
} from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import type { NetworkStatus } from '@/services/network/types';
import { AppStorage } from '@/services/preferences/AppStorage';
import { taskQueue } from '@/utils/async/taskQueue';
import { getAppModeEarly } from './remoteSignerStore';
import { useWalletStore } from './walletStore';

type Statuses = Record<NetworkId, NetworkStatus>;

interface NetworkStore {
  currentNetwork: NetworkId;
  availableNetworks: readonly NetworkId[];
  networks: Readonly<Record<NetworkId, NetworkConfig>>;
  status: Statuses;
  isSwitching: boolean;
  /** Restores the network that was chosen last. Never rejects. */
  initializeNetwork(): Promise<void>;
  switchNetwork(networkId: NetworkId): Promise<void>;
  /** Checks the current network, or the given one. Never rejects. Does nothing in signer mode, which is offline. */
  refreshNetworkStatus(networkId?: NetworkId): Promise<void>;
}

/**
 * Stands for a network that was not checked yet, with lastSync at 0. A failed check has the
 * current time there instead.
 */
const unknownStatus: NetworkStatus = {
  isConnected: false,
  lastSync: 0,
  algodHeight: 0,
  indexerHealth: false,
};

export const useNetworkStore = create<NetworkStore>()((set, get) => {
  const runExclusive = taskQueue();
  // One counter serves all networks, but numbers are compared only within a network, so gaps
  // between them don't matter.
  let checkCount = 0;
  /** The number of the check whose result is shown. */
  const shownChecks: Partial<Record<NetworkId, number>> = {};

  /** The wallet store switches first, so that no balance is ever shown as one of the other network. */
  function show(currentNetwork: NetworkId, changes?: Partial<NetworkStore>): void {
    useWalletStore.getState().showNetwork(currentNetwork);
    set({ currentNetwork, ...changes });
  }

  /** Switches the node service and stores the choice. If it can't be stored, the node service switches back. */
  async function applySwitch(networkId: NetworkId): Promise<void> {
    // The state still names the old network here, because show runs only after this method has
    // succeeded.
    const previous = get().currentNetwork;
    const network = NetworkService.getInstance();
    // Outside the try block: if this fails, nothing has been stored and there is no choice to take
    // back.
    await network.switchNetwork(networkId);
    try {
      await AppStorage.saveSelectedNetwork(networkId);
    } catch (error) {
      await network.switchNetwork(previous);
      throw error;
    }
    await useWalletStore.getState().clearSingleNetworkCache();
    console.log('[NetworkStore] Cleared single-network cache after network switch');
  }

  return {
    currentNetwork: DEFAULT_NETWORK_ID,
    availableNetworks: AVAILABLE_NETWORKS,
    networks: NETWORK_CONFIGURATIONS,
    status: Object.fromEntries(AVAILABLE_NETWORKS.map((id) => [id, unknownStatus])) as Statuses,
    isSwitching: false,

    initializeNetwork: async () => {
      try {
        const saved = await AppStorage.getSelectedNetwork();
        // An id that is absent or no longer offered gives the default. The stored value itself
        // stays unchanged.
        const networkId = AVAILABLE_NETWORKS.find((id) => id === saved) ?? DEFAULT_NETWORK_ID;
        // The node service moves before the state, so whoever reacts to the new network finds the
        // service already on it.
        await NetworkService.getInstance().switchNetwork(networkId);
        show(networkId);
        // Awaited, unlike after a switch, so initialization lasts until the node has answered or
        // failed.
        await get().refreshNetworkStatus(networkId);
        console.log(`Network store initialized with: ${networkId}`);
      } catch (error) {
        console.error('Failed to initialize network store:', error);
        show(DEFAULT_NETWORK_ID);
      }
    },

    switchNetwork: (networkId) =>
      runExclusive(async () => {
        // Compared when the task's turn comes, not when it was requested, because a switch ahead
        // of it in the queue may have changed the network.
        if (networkId === get().currentNetwork) return;
        // Must precede the flag below, which would otherwise stay raised after a refusal.
        if (!AVAILABLE_NETWORKS.includes(networkId)) {
          throw new Error(`Network ${networkId} is not available`);
        }
        set({ isSwitching: true });
        try {
          await applySwitch(networkId);
        } catch (error) {
          // A failed switch never reaches show, which lowers the flag on success, so it is lowered
          // here.
          set({ isSwitching: false });
          // A NetworkError passes unchanged. Other errors are wrapped, with the original kept as
          // the cause.
          if (error instanceof NetworkError) throw error;
          throw new NetworkError(`Failed to switch to ${networkId}`, networkId, { cause: error });
        }
        // Network and flag change in one update, so no subscriber sees the new network while the
        // flag still says that a switch is running.
        show(networkId, { isSwitching: false });
        // Not awaited: a node that doesn't respond must not delay the caller or the next switch
        void get().refreshNetworkStatus(networkId);
        console.log(`Successfully switched to network: ${networkId}`);
      }),

    // The default is taken at the call, before the first await, so a switch in the meantime
    // doesn't redirect the check.
    refreshNetworkStatus: async (networkId = get().currentNetwork) => {
      if ((await getAppModeEarly()) === 'signer') return;
      // Taken right before the request starts, so a higher number means a later request.
      const check = ++checkCount;
      let health: NetworkStatus;
      try {
        health = await NetworkService.getInstance(networkId).checkNetworkHealth();
      } catch (error) {
        console.error(`Failed to refresh network status for ${networkId}:`, error);
        // Failure is stored as a result too, so a network that was healthy before doesn't keep
        // looking connected.
        health = { ...unknownStatus, lastSync: Date.now(), lodanHealth: false, ilumoHealth: false };
      }
      // One from before the connection was back fails after the next has succeeded
      if (check < (shownChecks[networkId] ?? 0)) return;
      // Suppose checks 4 and 5 concern the same network and 5 finishes first. Then 5 is noted
      // here, and 4 is dropped by the line above since 4 < 5. The first result for a network
      // passes, as it is compared with 0.
      shownChecks[networkId] = check;
      // Builds on the latest status, so checks of two networks that finish close together keep
      // each other's results.
      set(({ status }) => ({ status: { ...status, [networkId]: health } }));
    },
  };
});

const configOf = (state: NetworkStore) => state.networks[state.currentNetwork];

export const useCurrentNetwork = () => useNetworkStore((state) => state.currentNetwork);
export const useCurrentNetworkConfig = () => useNetworkStore(configOf);
/**
 * Without an id the hook follows the current network through a switch.
 */
export const useNetworkStatus = (networkId?: NetworkId) =>
  useNetworkStore((state) => state.status[networkId ?? state.currentNetwork]);
export const useIsNetworkSwitching = () => useNetworkStore((state) => state.isSwitching);
export const useAvailableNetworks = () => useNetworkStore((state) => state.availableNetworks);
/**
 * False until the first check succeeds, since the initial status has both values false.
 */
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
