import { useEffect, useEffectEvent } from 'react';

import { useCurrentBalance } from '@/components/assets/useCurrentBalance';
import { useTicks } from '@/components/hooks/useTicks';
import type { ReceiveRouteParams } from '@/navigation/routes';
import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import { NetworkService } from '@/services/network/NetworkService';
import { useCurrentNetwork } from '@/stores/networkStore';
import {
  useActiveAccount,
  useCoinAmount,
  useCoinUpdatedAt,
  useMultiNetworkBalance,
} from '@/stores/walletStore';
import { receivedAmountText } from './receivedAmountText';

/**
 * The active account's balance of what it is about to receive, updated while the screen is visible. For the current
 * network's coin only its amount is requested regularly. The balances of all assets, which can be thousands, are then
 * reloaded only if it has changed.
 */
export function useReceivedBalance({ assetName, asset }: ReceiveRouteParams) {
  const account = useActiveAccount();
  const currentNetwork = useCurrentNetwork();
  const { assetId, networkId, withTwins } = asset ?? { assetId: 0, networkId: currentNetwork };
  const isCoin = assetId === 0 && networkId === currentNetwork && !withTwins;
  const { balance, loadState, isUpdating, update } = useCurrentBalance(account?.id);
  const { lastUpdated } = useMultiNetworkBalance(account?.id ?? '');
  const coins = useCoinAmount(account?.id);
  const coinsUpdatedAt = useCoinUpdatedAt(account?.id);
  const isCurrent = loadState === 'done' && !!balance?.sourceNetworks.includes(networkId);
  const ticks = useTicks();

  const updateIfChanged = useEffectEvent(async () => {
    // `useCurrentBalance` already retries what is not current
    if (!account || !isCurrent) return;
    if (isCoin) {
      const network = NetworkService.getInstance(networkId);
      const latest = await network.getCoinAmount(account.address).catch(() => undefined);
      if (latest === coins) return;
    }
    update();
  });
  useEffect(() => {
    if (ticks > 0) void updateIfChanged();
  }, [ticks]);

  return {
    account,
    isKnown: (isCoin ? coins : balance) !== undefined,
    text: isCoin
      ? formatCoinsWithSymbol(coins ?? '--', networkId)
      : receivedAmountText(balance, { assetId, networkId, withTwins }, assetName),
    updatedAt: isCoin ? coinsUpdatedAt : lastUpdated,
    isCurrent,
    isUpdating,
    isLoading: loadState === 'running',
  };
}
