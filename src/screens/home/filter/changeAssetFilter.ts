/*
 * Writes the asset list's settings to the wallet store, either as a whole or back to the defaults.
 * Both functions read the store through getState instead of a hook, so event handlers can call
 * them.
 */
import type { AssetFilterSettings } from '@/stores/wallet/assetList/assetFilterStorage';
import { useWalletStore } from '@/stores/walletStore';

/** The settings apply immediately. If one can't be stored, it applies until the app is closed. */
export async function applyAssetFilter(settings: AssetFilterSettings): Promise<void> {
  const store = useWalletStore.getState();
  // All setters are started before the first is awaited, so one that rejects doesn't keep the
  // others from running. The caller receives the first rejection.
  await Promise.all([
    store.setAssetSortBy(settings.sortBy),
    store.setAssetSortOrder(settings.sortOrder),
    store.setAssetFilterBalanceThreshold(settings.balanceThreshold),
    store.setAssetFilterValueThreshold(settings.valueThreshold),
    store.setAssetNativeTokensFirst(settings.nativeTokensFirst),
  ]);
}

/**
 * A rejected reset is logged here and doesn't reach the caller, unlike one in applyAssetFilter.
 */
export async function resetAssetFilter(): Promise<void> {
  await useWalletStore
    .getState()
    .resetAssetFilterSettings()
    .catch((error) => console.error('Failed to reset the asset list settings:', error));
}
