/*
 * Stores the sorting and filter settings of the asset list, one by one or all together. Reading
 * and writing treat errors differently: `read` logs a failure and answers null, which leads to the
 * default, while `save` logs it and rethrows. The functions for the whole set are built on those
 * for single settings, except the reset, which removes all keys at once.
 */
import { type Setting, removeSettings } from '@/platform/storage/setting';
import { settings } from '@/services/preferences/settings';

export interface AssetFilterSettings {
  sortBy: 'name' | 'balance' | 'value';
  sortOrder: 'asc' | 'desc';
  /** Hides assets with a lower balance, in whole tokens. Null shows all. */
  balanceThreshold: number | null;
  /** Hides assets with a lower value, in USD. Null shows all. */
  valueThreshold: number | null;
  nativeTokensFirst: boolean;
}

/**
 * The null thresholds also stand for "nothing stored", so loading needs no separate default for
 * them.
 */
export const DEFAULT_ASSET_FILTER_SETTINGS: Readonly<AssetFilterSettings> = {
  sortBy: 'value',
  sortOrder: 'desc',
  balanceThreshold: null,
  valueThreshold: null,
  nativeTokensFirst: true,
};

/**
 * The reset removes exactly the settings listed here. A new filter setting has to be added, or it
 * would survive a reset.
 */
const keys = {
  ASSET_SORT_BY: settings.sortBy,
  ASSET_SORT_ORDER: settings.sortOrder,
  ASSET_FILTER_BALANCE_THRESHOLD: settings.balanceThreshold,
  ASSET_FILTER_VALUE_THRESHOLD: settings.valueThreshold,
  ASSET_NATIVE_TOKENS_FIRST: settings.nativeTokensFirst,
};

/**
 * Null covers both a missing value and a failed load, so the caller can't tell them apart. The
 * name is used only in the log.
 */
async function read<T>(stored: Setting<T>, name: string): Promise<T | null> {
  try {
    // Only undefined and null become null here; a stored 0 or false is returned as it is.
    return (await stored.load()) ?? null;
  } catch (error) {
    console.error(`Failed to get ${name}:`, error);
    return null;
  }
}

/** Null removes the stored value. */
async function save<T>(stored: Setting<T>, name: string, value: T | null): Promise<void> {
  try {
    // Compares with null, not with any falsy value: a threshold of 0 or a false switch is saved,
    // not removed. The `await` keeps a rejection inside this `try`.
    await (value === null ? stored.remove() : stored.save(value));
  } catch (error) {
    console.error(`Failed to save ${name}:`, error);
    // The caller has to learn of the failure, since it decides whether the value still applies.
    throw error;
  }
}

export const AssetFilterStorage = {
  saveAssetSortBy: (sortBy: AssetFilterSettings['sortBy']) =>
    save(keys.ASSET_SORT_BY, 'asset sort by', sortBy),
  getAssetSortBy: () => read(keys.ASSET_SORT_BY, 'asset sort by'),

  saveAssetSortOrder: (sortOrder: AssetFilterSettings['sortOrder']) =>
    save(keys.ASSET_SORT_ORDER, 'asset sort order', sortOrder),
  getAssetSortOrder: () => read(keys.ASSET_SORT_ORDER, 'asset sort order'),

  // A threshold of 0 is stored as a value; null removes the entry, and reading it back gives null
  // again.
  saveBalanceThreshold: (value: number | null) =>
    save(keys.ASSET_FILTER_BALANCE_THRESHOLD, 'balance threshold', value),
  getBalanceThreshold: () => read(keys.ASSET_FILTER_BALANCE_THRESHOLD, 'balance threshold'),

  saveValueThreshold: (value: number | null) =>
    save(keys.ASSET_FILTER_VALUE_THRESHOLD, 'value threshold', value),
  getValueThreshold: () => read(keys.ASSET_FILTER_VALUE_THRESHOLD, 'value threshold'),

  saveNativeTokensFirst: (value: boolean) =>
    save(keys.ASSET_NATIVE_TOKENS_FIRST, 'native tokens first', value),
  getNativeTokensFirst: () => read(keys.ASSET_NATIVE_TOKENS_FIRST, 'native tokens first'),

  /** Never rejects: a setting that can't be read gets its default. */
  async loadAssetFilterSettings(): Promise<AssetFilterSettings> {
    const defaults = DEFAULT_ASSET_FILTER_SETTINGS;
    // The getters handle their own errors, so one unreadable setting doesn't cost the other four.
    // The names on the left must keep the order of the calls.
    const [sortBy, sortOrder, balanceThreshold, valueThreshold, nativeTokensFirst] =
      await Promise.all([
        AssetFilterStorage.getAssetSortBy(),
        AssetFilterStorage.getAssetSortOrder(),
        AssetFilterStorage.getBalanceThreshold(),
        AssetFilterStorage.getValueThreshold(),
        AssetFilterStorage.getNativeTokensFirst(),
      ]);
    // `??` keeps a stored false for `nativeTokensFirst`, which `||` would turn into the default
    // true. The thresholds pass unchanged, as null is already their default.
    return {
      sortBy: sortBy ?? defaults.sortBy,
      sortOrder: sortOrder ?? defaults.sortOrder,
      balanceThreshold,
      valueThreshold,
      nativeTokensFirst: nativeTokensFirst ?? defaults.nativeTokensFirst,
    };
  },

  async saveAssetFilterSettings(settings: AssetFilterSettings): Promise<void> {
    try {
      // The five writes run side by side and aren't undone: if one fails, this rejects, but others
      // may have been stored.
      await Promise.all([
        AssetFilterStorage.saveAssetSortBy(settings.sortBy),
        AssetFilterStorage.saveAssetSortOrder(settings.sortOrder),
        AssetFilterStorage.saveBalanceThreshold(settings.balanceThreshold),
        AssetFilterStorage.saveValueThreshold(settings.valueThreshold),
        AssetFilterStorage.saveNativeTokensFirst(settings.nativeTokensFirst),
      ]);
    } catch (error) {
      console.error('Failed to save asset filter settings:', error);
      throw error;
    }
  },

  async resetAssetFilterSettings(): Promise<void> {
    try {
      // Removes the entries rather than writing defaults, so later loads fall back to
      // `DEFAULT_ASSET_FILTER_SETTINGS`.
      await removeSettings(Object.values(keys));
    } catch (error) {
      console.error('Failed to reset asset filter settings:', error);
      throw error;
    }
  },
};
