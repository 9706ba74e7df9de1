import type { KeyValueStore } from '@/platform/types';
import { keyValueStore } from './keyValueStore';

/**
 * The keys of the wallet's own data. Settings of the user are not listed here: each is a line in
 * `services/preferences/settings`, which also says what a backup, a restore and a reset do with it.
 */
export type DataKey =
  | `@${'friends' | 'messages' | 'claimable' | 'update' | 'zun_wallet'}/${string}`
  | `@${'walletconnect_' | 'zunwallet:'}${string}`
  | `@zun_wallet_${'balance_cache_v2' | 'multi_network_balance_cache'}`
  | `@zun_wallet_token_mappings${string}`
  | '@zun_processed_requests'
  | 'zun_wallet_ledger_devices_v1'
  | 'avatar_cache_index';

/** The app's general store, for everything that is not secret. */
export const generalStorage = keyValueStore('app') as KeyValueStore<DataKey>;
