import { fillGaps } from '@/services/network/balances/fillGaps';
import { getAppModeEarly } from '@/stores/remoteSignerStore';
import { accountStateOf, changeAccountState } from '@/stores/wallet/accountState';
import { getSingleNetworkCacheKey, singleNetworkBalances } from './balanceCaches';
import { currentNetworkFetcher } from '@/stores/wallet/currentNetwork';
import { showLastKnownBalances } from './lastKnownBalances';
import { findAccount } from '@/stores/wallet/walletState';
import {
  isFresh,
  isOutdated,
  mergeBalance,
  seedAssetCache,
  unlessOutdated,
} from '@/stores/wallet/loading';
import { errorMessage } from '@/utils/errors/errorMessage';
import { createLimiter } from '@/utils/async/limiter';
import { syncRekeyState, updateControl } from './rekeyState';
import type { BalanceActions, GetWallet, SetWallet } from '@/stores/wallet/types';

/** A wallet can have hundreds of accounts: too many parallel requests for the phone and for the node. */
const MAX_PARALLEL_LOADS = 4;

const notLoading = { isBalanceLoading: false, isBackgroundRefreshing: false };

/** Loads the balances of accounts on the current network. */
export function balanceActions(set: SetWallet, get: GetWallet): BalanceActions {
  const read = currentNetworkFetcher(set, get);
  const limitLoads = createLimiter(MAX_PARALLEL_LOADS);
  const limitRefreshes = createLimiter(MAX_PARALLEL_LOADS);
  const limitLookups = createLimiter(MAX_PARALLEL_LOADS);

  async function load(accountId: string): Promise<void> {
    const lastUpdated = Date.now();
    seedAssetCache(accountStateOf(get(), accountId), get().networkId);
    const balance = await read(accountId, {
      fetch: async (network, address) => {
        const networkId = network.getCurrentNetworkId();
        const key = getSingleNetworkCacheKey(accountId, networkId);
        let response = await network.getAccountBalance(address);
        if (response.lacksTokens || response.lacksPrices) {
          response = fillGaps(response, (await singleNetworkBalances.load())(key)?.balance);
        }
        // Cached for the network that was asked, even if another one is current by now
        const entry = { balance: response, lastUpdated, networkId };
        if (findAccount(get(), accountId)) singleNetworkBalances.put(key, entry);
        return mergeBalance(accountStateOf(get(), accountId).balance, response);
      },
      onSuccess: (response, current) => ({
        ...notLoading,
        ...unlessOutdated(response, lastUpdated, current),
      }),
      onFailure: (error, { balanceLastUpdated }) => ({
        ...notLoading,
        ...(!isOutdated(lastUpdated, balanceLastUpdated) && {
          balanceError: errorMessage(error, 'Failed to load balance'),
        }),
      }),
    });
    if (balance) await syncRekeyState(accountId, balance.rekeyInfo, set, get);
  }

  return {
    loadAccountBalance: async (accountId, force = false) => {
      const { balance, balanceLastUpdated } = accountStateOf(get(), accountId);
      const lookUpSigners = () => void limitLookups(() => updateControl(accountId, set, get));
      if (!force && balance && isFresh(balanceLastUpdated)) return lookUpSigners();
      set(
        changeAccountState(accountId, {
          isBalanceLoading: !balance || force,
          isBackgroundRefreshing: !!balance && !force,
          balanceError: null,
        }),
      );
      // Forced reloads, for example after a payment, don't wait for those of a long list
      await (force ? load(accountId) : limitLoads(() => load(accountId)));
      lookUpSigners();
    },

    refreshAllBalances: async () => {
      if ((await getAppModeEarly()) === 'signer') return;
      const accountIds = get().wallet?.accounts.map(({ id }) => id) ?? [];
      await Promise.all(accountIds.map((id) => limitRefreshes(() => load(id))));
    },

    showLastKnownBalances: () => showLastKnownBalances('single-network', set),
  };
}
