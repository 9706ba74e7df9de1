import type { NetworkBalance } from '@/services/network/balances/combineBalances';
import { MultiNetworkBalanceService } from '@/services/network/balances/multiNetworkBalance';
import { AVAILABLE_NETWORKS } from '@/services/network/networks';
import { TokenMappingService } from '@/services/network/tokens/tokenMapping';
import { accountStateOf, changeAccountState } from '@/stores/wallet/accountState';
import { getMultiNetworkCacheKey, multiNetworkBalances } from './balanceCaches';
import { addressOf, heldAccount } from '@/stores/wallet/walletState';
import {
  isFresh,
  isOvertaken,
  mergeBalance,
  messageOf,
  seedAssetCache,
  unlessOvertaken,
} from '@/stores/wallet/loading';
import { followRekeying } from './rekeyState';
import type {
  AccountState,
  GetWallet,
  MergedBalanceActions,
  SetWallet,
} from '@/stores/wallet/types';

/** Whoever looks at a balance sees what arrived meanwhile; to look twice in a row asks once. */
const askedAgainAfter = 4_000;

const ended = {
  isMultiNetworkBalanceLoading: false,
  isMultiNetworkBalanceRefreshing: false,
  hasAskedNetworks: true,
};

/** What the accounts have on both networks together. */
export function mergedBalanceActions(set: SetWallet, get: GetWallet): MergedBalanceActions {
  const lastLoads = new Map<string, { startedAt: number; load: Promise<void> }>();

  /** What the current network answered is the account's balance there, and tells who signs for it. */
  async function takeOver(
    accountId: string,
    { networkId, balance }: NetworkBalance,
    startedAt: number,
  ) {
    const isWanted = () => networkId === get().networkId && heldAccount(get(), accountId);
    if (!isWanted()) return;
    const merged = await mergeBalance(accountStateOf(get(), accountId).balance, balance);
    if (!isWanted()) return;
    set(changeAccountState(accountId, (held) => unlessOvertaken(merged, startedAt, held)));
    await followRekeying(accountId, balance.rekeyInfo, set, get);
  }

  async function load(accountId: string, startedAt: number): Promise<void> {
    const address = await addressOf(accountId, get);
    if (get().tokenMappings.length === 0) await get().loadTokenMappings();
    seedAssetCache(accountStateOf(get(), accountId), get().networkId);
    const lastKnown = () => accountStateOf(get(), accountId).multiNetworkBalance;
    const show = (changes: Partial<AccountState>, always = {}) =>
      set(
        changeAccountState(accountId, (held) => ({
          ...(!isOvertaken(startedAt, held.multiNetworkBalanceLastUpdated) && changes),
          ...always,
        })),
      );
    const answer = await MultiNetworkBalanceService.getAggregatedBalance(
      address,
      AVAILABLE_NETWORKS,
      lastKnown(),
      {
        onNetworkBalance: (answer) => void takeOver(accountId, answer, startedAt),
        onPartialBalance: async (part) =>
          show({ multiNetworkBalance: await mergeBalance(lastKnown(), part) }),
      },
    );
    const balance = await mergeBalance(lastKnown(), answer);
    // One that was deleted meanwhile leaves nothing behind
    if (heldAccount(get(), accountId)) {
      const entry = { balance, lastUpdated: startedAt };
      multiNetworkBalances.put(getMultiNetworkCacheKey(accountId), entry);
    }
    const changes = {
      multiNetworkBalance: balance,
      multiNetworkBalanceLastUpdated: startedAt,
      multiNetworkBalanceError: null,
    };
    show(changes, ended); // at once: another update would have it all drawn again
  }

  async function loadAndReport(accountId: string, startedAt: number): Promise<void> {
    try {
      await load(accountId, startedAt);
    } catch (error) {
      console.error('[WalletStore] Failed to load multi-network balance:', error);
      const multiNetworkBalanceError = messageOf(error, 'Failed to load multi-network balance');
      set(changeAccountState(accountId, { ...ended, multiNetworkBalanceError }));
    }
  }

  return {
    loadMultiNetworkBalance: async (accountId, force = false) => {
      const held = accountStateOf(get(), accountId);
      const last = lastLoads.get(accountId);
      if (!force && last && isFresh(last.startedAt, askedAgainAfter)) return last.load;
      const isLoading = !held.multiNetworkBalance || force;
      set(
        changeAccountState(accountId, {
          isMultiNetworkBalanceLoading: isLoading,
          isMultiNetworkBalanceRefreshing: !isLoading && held.hasAskedNetworks,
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
