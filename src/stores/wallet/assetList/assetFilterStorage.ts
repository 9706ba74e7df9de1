import { appStorage } from '@/platform/storage/appStorage';

export interface AssetFilterSettings {
  sortBy: 'name' | 'balance' | 'value';
  sortOrder: 'asc' | 'desc';
  /** Smallest balance shown, in whole tokens; null is off. */
  balanceThreshold: number | null;
  /** Smallest value shown, in USD; null is off. */
  valueThreshold: number | null;
  nativeTokensFirst: boolean;
}

export const DEFAULT_ASSET_FILTER_SETTINGS: Readonly<AssetFilterSettings> = {
  sortBy: 'value',
  sortOrder: 'desc',
  balanceThreshold: null,
  valueThreshold: null,
  nativeTokensFirst: true,
};

const keys = {
  ASSET_SORT_BY: '@wallet-asset-sort-by',
  ASSET_SORT_ORDER: '@wallet-asset-sort-order',
  ASSET_FILTER_BALANCE_THRESHOLD: '@wallet-asset-filter-balance-threshold',
  ASSET_FILTER_VALUE_THRESHOLD: '@wallet-asset-filter-value-threshold',
  ASSET_NATIVE_TOKENS_FIRST: '@wallet-asset-native-tokens-first',
} as const;

async function read<T>(key: string, setting: string, parse: (text: string | null) => T | null) {
  try {
    return parse(await appStorage.getItem(key));
  } catch (error) {
    console.error(`Failed to get ${setting}:`, error);
    return null;
  }
}

/** Null removes the stored value. */
async function save(key: string, setting: string, value: string | null): Promise<void> {
  try {
    await (value === null ? appStorage.removeItem(key) : appStorage.setItem(key, value));
  } catch (error) {
    console.error(`Failed to save ${setting}:`, error);
    throw error;
  }
}

const oneOf =
  <T extends string>(...values: T[]) =>
  (text: string | null) =>
    values.find((value) => value === text) ?? null;

function threshold(text: string | null): number | null {
  const value = Number.parseFloat(text ?? '');
  return Number.isFinite(value) ? value : null;
}

const thresholdText = (value: number | null) => (value === null ? null : String(value));

/** The settings of the asset list as plain texts, one key each; the backup reads the same keys. */
export const AssetFilterStorage = {
  keys,

  saveAssetSortBy: (sortBy: AssetFilterSettings['sortBy']) =>
    save(keys.ASSET_SORT_BY, 'asset sort by', sortBy),
  getAssetSortBy: () =>
    read(keys.ASSET_SORT_BY, 'asset sort by', oneOf('name', 'balance', 'value')),

  saveAssetSortOrder: (sortOrder: AssetFilterSettings['sortOrder']) =>
    save(keys.ASSET_SORT_ORDER, 'asset sort order', sortOrder),
  getAssetSortOrder: () => read(keys.ASSET_SORT_ORDER, 'asset sort order', oneOf('asc', 'desc')),

  saveBalanceThreshold: (value: number | null) =>
    save(keys.ASSET_FILTER_BALANCE_THRESHOLD, 'balance threshold', thresholdText(value)),
  getBalanceThreshold: () =>
    read(keys.ASSET_FILTER_BALANCE_THRESHOLD, 'balance threshold', threshold),

  saveValueThreshold: (value: number | null) =>
    save(keys.ASSET_FILTER_VALUE_THRESHOLD, 'value threshold', thresholdText(value)),
  getValueThreshold: () => read(keys.ASSET_FILTER_VALUE_THRESHOLD, 'value threshold', threshold),

  saveNativeTokensFirst: (value: boolean) =>
    save(keys.ASSET_NATIVE_TOKENS_FIRST, 'native tokens first', String(value)),
  getNativeTokensFirst: () =>
    read(keys.ASSET_NATIVE_TOKENS_FIRST, 'native tokens first', (text) =>
      text === null ? null : text === 'true',
    ),

  /** Never fails: what can't be read takes its default. */
  async loadAssetFilterSettings(): Promise<AssetFilterSettings> {
    const defaults = DEFAULT_ASSET_FILTER_SETTINGS;
    const [sortBy, sortOrder, balanceThreshold, valueThreshold, nativeTokensFirst] =
      await Promise.all([
        AssetFilterStorage.getAssetSortBy(),
        AssetFilterStorage.getAssetSortOrder(),
        AssetFilterStorage.getBalanceThreshold(),
        AssetFilterStorage.getValueThreshold(),
        AssetFilterStorage.getNativeTokensFirst(),
      ]);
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
      await appStorage.multiRemove(Object.values(keys));
    } catch (error) {
      console.error('Failed to reset asset filter settings:', error);
      throw error;
    }
  },
};
