import { useEffect } from 'react';

import type { AssetRouteParams } from '@/navigation/routes';
import type { NetworkId } from '@/services/network/networks';
import type { SourceBalance } from '@/services/network/types';
import { useAuth } from '@/stores/auth/AuthProvider';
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
  const { updateActivity } = useAuth();
  const isArc200 = token.holding?.balance.assetType === 'arc200';
  const amount = token.holding?.balance.amount;
  const isKindKnown = assetId === 0 || token.isHoldingKnown;
  const history = useAssetHistory(accountId, assetId, isArc200, networkId);

  useEffect(() => {
    if (!isKindKnown) return;
    updateActivity();
    const { loadAssetTransactions } = useWalletStore.getState();
    void loadAssetTransactions(accountId, assetId, isArc200, networkId);
  }, [accountId, assetId, isArc200, networkId, isKindKnown, amount, token.params, updateActivity]);

  const { loadAssetTransactions, loadMoreAssetTransactions } = useWalletStore.getState();
  return {
    history,
    reload: () => loadAssetTransactions(accountId, assetId, isArc200, networkId),
    loadMore: () => void loadMoreAssetTransactions(accountId, assetId, isArc200, networkId),
  };
}
