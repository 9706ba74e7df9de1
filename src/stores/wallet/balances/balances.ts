import { fillGaps } from '@/services/network/balances/fillGaps';
import { getAppModeEarly } from '@/stores/remoteSignerStore';
import { accountStateOf, changeAccountState } from '@/stores/wallet/accountState';
import { getSingleNetworkCacheKey, singleNetworkBalances } from './balanceCaches';
import { currentNetworkReader } from '@/stores/wallet/currentNetwork';
import { showLastKnownBalances } from './lastKnownBalances';
import { heldAccount } from '@/stores/wallet/walletState';
import {
  isFresh,
  mergeBalance,
  messageOf,
  seedAssetCache,
  unlessOvertaken,
} from '@/stores/wallet/loading';
import { createLimiter } from '@/utils/async/limiter';
import { followRekeying } from './rekeyState';
import type { BalanceActions, GetWallet, SetWallet } from '@/stores/wallet/types';

/** Two hundred accounts are too many questions at once, for the phone and for the node. */
const LOADS_AT_ONCE = 4;

const notLoading = { isBalanceLoading: false, isBackgroundRefreshing: false };

/** What the accounts have on the current network. */
export function balanceActions(set: SetWallet, get: GetWallet): BalanceActions {
  const read = currentNetworkReader(set, get);
  const paced = createLimiter(LOADS_AT_ONCE);
  const refreshing = createLimiter(LOADS_AT_ONCE);

  async function load(accountId: string): Promise<void> {
    const lastUpdated = Date.now();
    seedAssetCache(accountStateOf(get(), accountId), get().networkId);
    const balance = await read(accountId, {
      ask: async (network, address) => {
        const networkId = network.getCurrentNetworkId();
        const key = getSingleNetworkCacheKey(accountId, networkId);
        let answer = await network.getAccountBalance(address);
        if (answer.lacksTokens || answer.lacksPrices) {
          answer = fillGaps(answer, (await singleNetworkBalances.load())(key)?.balance);
        }
        // Kept for its own network, whichever is current by now
        const entry = { balance: answer, lastUpdated, networkId };
        if (heldAccount(get(), accountId)) singleNetworkBalances.put(key, entry);
        return mergeBalance(accountStateOf(get(), accountId).balance, answer);
      },
      show: (answer, held) => ({ ...notLoading, ...unlessOvertaken(answer, lastUpdated, held) }),
      fail: (error) => ({
        ...notLoading,
        balanceError: messageOf(error, 'Failed to load balance'),
      }),
    });
    if (balance) await followRekeying(accountId, balance.rekeyInfo, set, get);
  }

  return {
    loadAccountBalance: async (accountId, force = false) => {
      const { balance, balanceLastUpdated } = accountStateOf(get(), accountId);
      if (!force && balance && isFresh(balanceLastUpdated)) return;
      set(
        changeAccountState(accountId, {
          isBalanceLoading: !balance || force,
          isBackgroundRefreshing: !!balance && !force,
          balanceError: null,
        }),
      );
      // What somebody waits for after a payment doesn't queue behind a long list
      await (force ? load(accountId) : paced(() => load(accountId)));
    },

    refreshAllBalances: async () => {
      if ((await getAppModeEarly()) === 'signer') return;
      const accountIds = get().wallet?.accounts.map(({ id }) => id) ?? [];
      await Promise.all(accountIds.map((id) => refreshing(() => load(id))));
    },

    showLastKnownBalances: () => showLastKnownBalances('single-network', set),
  };
}
