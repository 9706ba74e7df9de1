import { useEffect, useEffectEvent } from 'react';

import { useHistoryLoading } from '@/components/history/useHistoryLoading';
import type { AssetRouteParams } from '@/navigation/routes';
import type { NetworkId } from '@/services/network/networks';
import type { SourceBalance } from '@/services/network/types';
import { useAssetHistory, useWalletStore } from '@/stores/walletStore';

interface Token {
  accountId: string;
  assetId: number;
  networkId: NetworkId;
  holding?: SourceBalance;
  /** Whether `holding` has been loaded. It determines the type of the token. */
  isHoldingKnown: boolean;
  params: AssetRouteParams;
}

/**
 * The transactions of a token on one network. They are loaded again when its balance or the route parameters change.
 */
export function useTokenHistory({ accountId, assetId, networkId, ...token }: Token) {
  const isArc200 = token.holding?.balance.assetType === 'arc200';
  const amount = token.holding?.balance.amount;
  const isTypeKnown = assetId === 0 || token.isHoldingKnown;
  const history = useAssetHistory(accountId, assetId, isArc200, networkId);

  const { loadAssetTransactions, loadMoreAssetTransactions } = useWalletStore.getState();
  const reload = () => loadAssetTransactions(accountId, assetId, isArc200, networkId);
  const key = isTypeKnown ? [accountId, networkId, assetId, isArc200].join() : undefined;
  useHistoryLoading(key, reload);

  const reloadOnChange = useEffectEvent(() => {
    if (isTypeKnown) void reload();
  });
  useEffect(() => reloadOnChange(), [amount, token.params]);

  return {
    history,
    reload,
    loadMore: () => void loadMoreAssetTransactions(accountId, assetId, isArc200, networkId),
  };
}
