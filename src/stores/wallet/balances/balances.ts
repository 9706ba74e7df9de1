import { getAppModeEarly } from '@/stores/remoteSignerStore';
import { accountStateOf, changeAccountState } from '@/stores/wallet/accountState';
import { getSingleNetworkCacheKey, singleNetworkBalances } from './balanceCaches';
import { currentNetworkFetcher } from '@/stores/wallet/currentNetwork';
import { showLastKnownBalances } from './lastKnownBalances';
import { findAccount } from '@/stores/wallet/walletState';
import { isFresh, isOutdated, unlessOutdated } from '@/stores/wallet/loading';
import { errorMessage } from '@/utils/errors/errorMessage';
import { createLimiter } from '@/utils/async/limiter';
import { syncRekeyState, updateControl } from './rekeyState';
import type { BalanceActions, GetWallet, SetWallet } from '@/stores/wallet/types';

/** A wallet can have hundreds of accounts: too many parallel requests for the phone and for the node. */
const MAX_PARALLEL_LOADS = 4;

const notLoading = { isBalanceLoading: false, isBackgroundRefreshing: false };

/** Loads the coins of accounts on the current network. Their assets are only loaded by `loadMultiNetworkBalance`. */
export function balanceActions(set: SetWallet, get: GetWallet): BalanceActions {
  const read = currentNetworkFetcher(set, get);
  const limitLoads = createLimiter(MAX_PARALLEL_LOADS);
  const limitRefreshes = createLimiter(MAX_PARALLEL_LOADS);
  const limitLookups = createLimiter(MAX_PARALLEL_LOADS);

  async function load(accountId: string): Promise<void> {
    const lastUpdated = Date.now();
    const balance = await read(accountId, {
      fetch: async (network, address) => {
        const networkId = network.getCurrentNetworkId();
        const response = await network.getCoinBalance(address);
        // Cached for the network that was asked, even if another one is current by now
        const entry = { balance: response, lastUpdated, networkId };
        const key = getSingleNetworkCacheKey(accountId, networkId);
        if (findAccount(get(), accountId)) singleNetworkBalances.put(key, entry);
        return response;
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
