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
  /** Only then the holding tells what kind of token it is. */
  isHoldingKnown: boolean;
  params: AssetRouteParams;
}

/** The movements of one token on one network, loaded again whenever its balance changes or somebody asks for it. */
export function useTokenHistory({ accountId, assetId, networkId, ...token }: Token) {
  const isArc200 = token.holding?.balance.assetType === 'arc200';
  const amount = token.holding?.balance.amount;
  const isKindKnown = assetId === 0 || token.isHoldingKnown;
  const history = useAssetHistory(accountId, assetId, isArc200, networkId);

  const { loadAssetTransactions, loadMoreAssetTransactions } = useWalletStore.getState();
  const reload = () => loadAssetTransactions(accountId, assetId, isArc200, networkId);
  const subject = isKindKnown ? [accountId, networkId, assetId, isArc200].join() : undefined;
  useHistoryLoading(subject, history, reload);

  const followBalance = useEffectEvent(() => {
    if (isKindKnown) void reload();
  });
  useEffect(() => followBalance(), [amount, token.params]);

  return {
    history,
    reload,
    loadMore: () => void loadMoreAssetTransactions(accountId, assetId, isArc200, networkId),
  };
}
