/*
 * Connects the settings of the asset list with the store: reads them at the start, changes them
 * one at a time and resets them. `choose` shows a new value at once and saves it in the background
 * of that change, so a failed save is only logged. The reset works the other way round and touches
 * the store only after storage has succeeded. The view mode is also switched here, but isn't saved
 * by this code.
 */
import { settings } from '@/services/preferences/settings';
import {
  type AssetFilterSettings,
  AssetFilterStorage,
  DEFAULT_ASSET_FILTER_SETTINGS,
} from './assetFilterStorage';
import { showLastKnownBalances } from '@/stores/wallet/balances/lastKnownBalances';
import type { AssetListActions, GetWallet, SetWallet, WalletState } from '@/stores/wallet/types';

/**
 * Translates the names used in storage to those of the store. The network filter isn't part of it,
 * so loading or resetting through this function leaves that filter alone.
 */
function toState(chosen: AssetFilterSettings) {
  return {
    assetSortBy: chosen.sortBy,
    assetSortOrder: chosen.sortOrder,
    assetFilterBalanceThreshold: chosen.balanceThreshold,
    assetFilterValueThreshold: chosen.valueThreshold,
    assetNativeTokensFirst: chosen.nativeTokensFirst,
  };
}

/** A setting that can't be read gets its default. */
export async function readAssetListSettings(): Promise<Partial<WalletState>> {
  // Neither read rejects: the `catch` logs the error and yields undefined, which is then treated
  // like a filter that was never stored.
  const [assetNetworkFilter, chosen] = await Promise.all([
    settings.networkFilter
      .load()
      .catch((error) => console.error('Failed to load persisted asset network filter:', error)),
    AssetFilterStorage.loadAssetFilterSettings(),
  ]);
  // Without a stored filter the key is left out, so merging the result keeps the filter that the
  // store already has.
  return { ...toState(chosen), ...(assetNetworkFilter && { assetNetworkFilter }) };
}

export function assetListActions(set: SetWallet, get: GetWallet): AssetListActions {
  /** If the value can't be stored, it still applies until the app is closed. */
  async function choose(shown: Partial<WalletState>, name: string, save: Promise<void>) {
    // The save has already begun, as its promise is passed in as an argument. The value is shown
    // without waiting for it.
    set(shown);
    // The returned promise resolves even if saving fails, so a setter's caller isn't told of it.
    await save.catch((error) => console.error(`Failed to persist ${name}:`, error));
  }

  return {
    setAssetSortBy: (sortBy) =>
      choose({ assetSortBy: sortBy }, 'asset sort by', AssetFilterStorage.saveAssetSortBy(sortBy)),
    setAssetSortOrder: (sortOrder) =>
      choose(
        { assetSortOrder: sortOrder },
        'asset sort order',
        AssetFilterStorage.saveAssetSortOrder(sortOrder),
      ),
    setAssetFilterBalanceThreshold: (threshold) =>
      choose(
        { assetFilterBalanceThreshold: threshold },
        'balance threshold',
        AssetFilterStorage.saveBalanceThreshold(threshold),
      ),
    setAssetFilterValueThreshold: (threshold) =>
      choose(
        { assetFilterValueThreshold: threshold },
        'value threshold',
        AssetFilterStorage.saveValueThreshold(threshold),
      ),
    setAssetNativeTokensFirst: (nativeTokensFirst) =>
      choose(
        { assetNativeTokensFirst: nativeTokensFirst },
        'native tokens first',
        AssetFilterStorage.saveNativeTokensFirst(nativeTokensFirst),
      ),
    loadAssetFilterSettings: async () => {
      set(toState(await AssetFilterStorage.loadAssetFilterSettings()));
    },
    resetAssetFilterSettings: async () => {
      // If the removal fails, this rejects before the next line, and the list keeps its current
      // settings.
      await AssetFilterStorage.resetAssetFilterSettings();
      set(toState(DEFAULT_ASSET_FILTER_SETTINGS));
    },
    setAssetNetworkFilter: (filter) =>
      choose(
        { assetNetworkFilter: filter },
        'asset network filter',
        settings.networkFilter.save(filter),
      ),

    setViewMode: async (viewMode) => {
      // Choosing the current mode again does nothing, which avoids reading the balances once more.
      if (viewMode === get().viewMode) return;
      set({ viewMode });
      // Before a wallet is loaded there are no accounts to show balances for; `initialize` later
      // reads them for the mode set here.
      if (get().wallet) await showLastKnownBalances(viewMode, set);
    },
    toggleViewMode: () =>
      get().setViewMode(get().viewMode === 'multi-network' ? 'single-network' : 'multi-network'),
  };
}
