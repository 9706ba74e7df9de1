import { FRIENDS_KEY } from '@/services/friends/storedFriends';
import { AppStorage } from '@/services/preferences/AppStorage';
import { themeKeys } from '@/theme/settings/themeStorage';

/** Where their owners keep, in the general store, what a restore replaces. */
export const storedKeys = {
  ...themeKeys,
  network: AppStorage.keys.SELECTED_NETWORK,
  pinTimeout: AppStorage.keys.PIN_TIMEOUT_MINUTES,
  sortBy: '@wallet-asset-sort-by',
  sortOrder: '@wallet-asset-sort-order',
  balanceThreshold: '@wallet-asset-filter-balance-threshold',
  valueThreshold: '@wallet-asset-filter-value-threshold',
  nativeTokensFirst: '@wallet-asset-native-tokens-first',
  friends: FRIENDS_KEY,
  experimental: 'experimental-features',
  appMode: '@zun_remote_signer_mode',
  signerConfig: '@zun_signer_config',
  pairedSigners: '@zun_paired_signers',
  processedRequests: '@zun_processed_requests',
};

export type StoredName = keyof typeof storedKeys;
