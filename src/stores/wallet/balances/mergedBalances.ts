import { MultiNetworkBalanceService } from '@/services/network/balances/multiNetworkBalance';
import { AVAILABLE_NETWORKS } from '@/services/network/networks';
import { TokenMappingService } from '@/services/network/tokens/tokenMapping';
import { accountStateOf, changeAccountState } from '@/stores/wallet/accountState';
import { getMultiNetworkCacheKey, multiNetworkBalances } from './balanceCaches';
import { addressOf, heldAccount } from '@/stores/wallet/heldWallet';
import {
  isFresh,
  isOvertaken,
  mergeBalance,
  messageOf,
  recallAssets,
} from '@/stores/wallet/loading';
import type {
  AccountState,
  GetWallet,
  MergedBalanceActions,
  SetWallet,
} from '@/stores/wallet/types';

const notLoading = { isMultiNetworkBalanceLoading: false };

/** What the accounts have on both networks together. */
export function mergedBalanceActions(set: SetWallet, get: GetWallet): MergedBalanceActions {
  async function load(accountId: string): Promise<void> {
    const startedAt = Date.now();
    const address = await addressOf(accountId, get);
    if (get().tokenMappings.length === 0) await get().loadTokenMappings();
    recallAssets(accountStateOf(get(), accountId), get().networkId);
    const lastKnown = () => accountStateOf(get(), accountId).multiNetworkBalance;
    const answer = await MultiNetworkBalanceService.getAggregatedBalance(
      address,
      AVAILABLE_NETWORKS,
      lastKnown(),
    );
    const balance = await mergeBalance(lastKnown(), answer);
    // One that was deleted meanwhile leaves nothing behind
    if (heldAccount(get(), accountId)) {
      const entry = { balance, lastUpdated: startedAt };
      multiNetworkBalances.put(getMultiNetworkCacheKey(accountId), entry);
    }
    const shown = (held: AccountState) =>
      isOvertaken(startedAt, held.multiNetworkBalanceLastUpdated)
        ? notLoading
        : {
            ...notLoading,
            multiNetworkBalance: balance,
            multiNetworkBalanceLastUpdated: startedAt,
          };
    set(changeAccountState(accountId, shown));
  }

  return {
    loadMultiNetworkBalance: async (accountId, force = false) => {
      const held = accountStateOf(get(), accountId);
      if (!force && held.multiNetworkBalance && isFresh(held.multiNetworkBalanceLastUpdated)) {
        return;
      }
      const isMultiNetworkBalanceLoading = !held.multiNetworkBalance || force;
      set(changeAccountState(accountId, { isMultiNetworkBalanceLoading, lastError: null }));
      try {
        await load(accountId);
      } catch (error) {
        console.error('[WalletStore] Failed to load multi-network balance:', error);
        const lastError = messageOf(error, 'Failed to load multi-network balance');
        set(changeAccountState(accountId, { ...notLoading, lastError }));
      }
    },

    loadTokenMappings: async (force = false) => {
      if (get().isTokenMappingsLoading) return;
      set({ isTokenMappingsLoading: true });
      try {
        const tokenMappings = await TokenMappingService.getInstance().getTokenMappings(force);
        set({ tokenMappings });
        console.log(`[WalletStore] Loaded ${tokenMappings.length} token mappings`);
      } catch (error) {
        console.error('[WalletStore] Failed to load token mappings:', error);
        throw error;
      } finally {
        set({ isTokenMappingsLoading: false });
      }
    },
    refreshTokenMappings: () => get().loadTokenMappings(true),
  };
}
