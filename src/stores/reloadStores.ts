import { loadExperimentalFlags } from './experimentalStore';
import { useFriendsStore } from './friendsStore';
import { useNetworkStore } from './networkStore';
import { getAppModeEarly, useRemoteSignerStore } from './remoteSignerStore';
import { readAppMode } from './remoteSigner/storage';
import { useWalletStore } from './walletStore';

/** Whether the app must restart, because its mode (wallet or signer) has changed. Never rejects. */
export const hasModeChanged = async (): Promise<boolean> =>
  (await readAppMode().catch(() => 'unknown')) !== (await getAppModeEarly());

/** Reads the stored data again after a restore has replaced it. Never rejects. */
export async function reloadStores(): Promise<void> {
  void useNetworkStore.getState().initializeNetwork(); // also waits for the node
  await Promise.all([
    useWalletStore.getState().initialize(),
    useFriendsStore.getState().initialize(),
    useRemoteSignerStore.getState().initialize(),
    loadExperimentalFlags(),
  ]);
}
