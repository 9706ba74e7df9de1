import { settings } from '@/services/preferences/settings';
import {
  type AssetFilterSettings,
  AssetFilterStorage,
  DEFAULT_ASSET_FILTER_SETTINGS,
} from './assetFilterStorage';
import { showLastKnownBalances } from '@/stores/wallet/balances/lastKnownBalances';
import type { AssetListActions, GetWallet, SetWallet, WalletState } from '@/stores/wallet/types';

function inStore(chosen: AssetFilterSettings) {
  return {
    assetSortBy: chosen.sortBy,
    assetSortOrder: chosen.sortOrder,
    assetFilterBalanceThreshold: chosen.balanceThreshold,
    assetFilterValueThreshold: chosen.valueThreshold,
    assetNativeTokensFirst: chosen.nativeTokensFirst,
  };
}

/** What the user chose for the asset list; a choice that can't be read is the usual one. */
export async function readAssetListSettings(): Promise<Partial<WalletState>> {
  const [assetNetworkFilter, chosen] = await Promise.all([
    settings.networkFilter
      .load()
      .catch((error) => console.error('Failed to load persisted asset network filter:', error)),
    AssetFilterStorage.loadAssetFilterSettings(),
  ]);
  return { ...inStore(chosen), ...(assetNetworkFilter && { assetNetworkFilter }) };
}

export function assetListActions(set: SetWallet, get: GetWallet): AssetListActions {
  /** Shows the new value at once; one that can't be stored lasts until the app ends. */
  async function choose(shown: Partial<WalletState>, name: string, save: Promise<void>) {
    set(shown);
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
      set(inStore(await AssetFilterStorage.loadAssetFilterSettings()));
    },
    resetAssetFilterSettings: async () => {
      await AssetFilterStorage.resetAssetFilterSettings();
      set(inStore(DEFAULT_ASSET_FILTER_SETTINGS));
    },
    setAssetNetworkFilter: (filter) =>
      choose(
        { assetNetworkFilter: filter },
        'asset network filter',
        settings.networkFilter.save(filter),
      ),

    setViewMode: async (viewMode) => {
      if (viewMode === get().viewMode) return;
      set({ viewMode });
      if (get().wallet) await showLastKnownBalances(viewMode, set);
    },
    toggleViewMode: () =>
      get().setViewMode(get().viewMode === 'multi-network' ? 'single-network' : 'multi-network'),
  };
}
