import type { NetworkBalance } from '@/services/network/balances/combineBalances';
import { MultiNetworkBalanceService } from '@/services/network/balances/multiNetworkBalance';
import { AVAILABLE_NETWORKS } from '@/services/network/networks';
import { TokenMappingService } from '@/services/network/tokens/tokenMapping';
import { accountStateOf, changeAccountState } from '@/stores/wallet/accountState';
import { getMultiNetworkCacheKey, multiNetworkBalances } from './balanceCaches';
import { addressOf, findAccount } from '@/stores/wallet/walletState';
import {
  isFresh,
  isOutdated,
  mergeBalance,
  seedAssetCache,
  unlessOutdated,
} from '@/stores/wallet/loading';
import { errorMessage } from '@/utils/errors/errorMessage';
import { syncRekeyState, updateControl } from './rekeyState';
import type {
  AccountState,
  GetWallet,
  MergedBalanceActions,
  SetWallet,
} from '@/stores/wallet/types';

/** In ms. Opening several screens in a row reloads the balance only once. */
const MIN_RELOAD_INTERVAL = 4_000;

const loadEnded = {
  isMultiNetworkBalanceLoading: false,
  isMultiNetworkBalanceRefreshing: false,
  hasLoadedNetworks: true,
};

/** Loads the balances of accounts on both networks, merged into one list. */
export function mergedBalanceActions(set: SetWallet, get: GetWallet): MergedBalanceActions {
  const lastLoads = new Map<string, { startedAt: number; load: Promise<void> }>();
  /** Loads can overlap. Only the latest one ends the loading state and reports a failure. */
  const isLatest = (accountId: string, startedAt: number) =>
    lastLoads.get(accountId)?.startedAt === startedAt;

  /** The response of the current network also updates the account's coins there, and its rekeying. */
  async function applyNetworkBalance(
    accountId: string,
    { networkId, balance }: NetworkBalance,
    startedAt: number,
  ) {
    if (networkId !== get().networkId || !findAccount(get(), accountId)) return;
    const coins = { ...balance, assets: [] };
    set(changeAccountState(accountId, (current) => unlessOutdated(coins, startedAt, current)));
    await syncRekeyState(accountId, balance.rekeyInfo, set, get);
  }

  async function load(accountId: string, startedAt: number): Promise<void> {
    const address = await addressOf(accountId, get);
    if (get().tokenMappings.length === 0) await get().loadTokenMappings();
    seedAssetCache(accountStateOf(get(), accountId));
    const lastKnown = () => accountStateOf(get(), accountId).multiNetworkBalance;
    const show = (changes: Partial<AccountState>, always = {}) =>
      set(
        changeAccountState(accountId, (current) => ({
          ...(!isOutdated(startedAt, current.multiNetworkBalanceLastUpdated) && changes),
          ...always,
        })),
      );
    const response = await MultiNetworkBalanceService.getAggregatedBalance(
      address,
      AVAILABLE_NETWORKS,
      lastKnown(),
      {
        onNetworkBalance: (networkBalance) =>
          void applyNetworkBalance(accountId, networkBalance, startedAt),
        onPartialBalance: async (part) =>
          show({ multiNetworkBalance: await mergeBalance(lastKnown(), part) }),
      },
    );
    const balance = await mergeBalance(lastKnown(), response);
    const { multiNetworkBalanceLastUpdated } = accountStateOf(get(), accountId);
    // Not cached if the account has been deleted since
    if (findAccount(get(), accountId) && !isOutdated(startedAt, multiNetworkBalanceLastUpdated)) {
      const entry = { balance, lastUpdated: startedAt };
      multiNetworkBalances.put(getMultiNetworkCacheKey(accountId), entry);
    }
    const changes = {
      multiNetworkBalance: balance,
      multiNetworkBalanceLastUpdated: startedAt,
      multiNetworkBalanceError: null,
    };
    show(changes, isLatest(accountId, startedAt) ? loadEnded : {}); // in one update, as each renders the whole list
    void updateControl(accountId, set, get);
  }

  async function loadAndReport(accountId: string, startedAt: number): Promise<void> {
    try {
      await load(accountId, startedAt);
    } catch (error) {
      console.error('[WalletStore] Failed to load multi-network balance:', error);
      if (!isLatest(accountId, startedAt)) return;
      const multiNetworkBalanceError = errorMessage(error, 'Failed to load multi-network balance');
      set(changeAccountState(accountId, { ...loadEnded, multiNetworkBalanceError }));
    }
  }

  return {
    loadMultiNetworkBalance: async (accountId, force = false) => {
      const current = accountStateOf(get(), accountId);
      const last = lastLoads.get(accountId);
      if (!force && last && isFresh(last.startedAt, MIN_RELOAD_INTERVAL)) return last.load;
      const isLoading = !current.multiNetworkBalance || force;
      set(
        changeAccountState(accountId, {
          isMultiNetworkBalanceLoading: isLoading,
          isMultiNetworkBalanceRefreshing: !isLoading && current.hasLoadedNetworks,
        }),
      );
      const startedAt = Date.now();
      const load = loadAndReport(accountId, startedAt);
      lastLoads.set(accountId, { startedAt, load });
      return load;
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
