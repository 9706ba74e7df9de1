import type { KeyValueStore } from '@/platform/types';
import { keyValueStore } from './keyValueStore';

/**
 * What is known through the wallet or kept for this installation. A choice of the user is none of it: it is a
 * line in `services/preferences/settings`, which says what a backup, a restore and a reset do with it.
 */
export type DataKey =
  | `@${'friends' | 'messages' | 'claimable' | 'update' | 'zun_wallet'}/${string}`
  | `@${'walletconnect_' | 'zunwallet:'}${string}`
  | `@zun_wallet_${'balance_cache_v2' | 'multi_network_balance_cache'}`
  | `@zun_wallet_token_mappings${string}`
  | '@zun_processed_requests'
  | 'zun_wallet_ledger_devices_v1'
  | 'avatar_cache_index';

/** The general store of the app, for everything that is no secret. */
export const appStorage = keyValueStore('app') as KeyValueStore<DataKey>;
