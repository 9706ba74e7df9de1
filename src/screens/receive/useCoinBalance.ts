import { useEffect, useEffectEvent, useState } from 'react';

import { useCurrentBalance } from '@/components/assets/useCurrentBalance';
import { useTicks } from '@/components/hooks/useTicks';
import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { useActiveAccount, useCoinAmount, useCoinUpdatedAt } from '@/stores/walletStore';

/**
 * The active account's balance of the current network's coin. While the screen is visible, only this amount is requested
 * regularly. The balances of all assets, which can be thousands, are reloaded only if it has changed.
 */
export function useCoinBalance(networkId: NetworkId) {
  const account = useActiveAccount();
  const [reloadKey, setReloadKey] = useState(0);
  const { balance, loadState, isUpdating } = useCurrentBalance(account?.id, reloadKey);
  const amount = useCoinAmount(account?.id);
  const updatedAt = useCoinUpdatedAt(account?.id);
  const isCurrent = loadState === 'done' && !!balance?.sourceNetworks.includes(networkId);
  const ticks = useTicks();

  const hasChanged = useEffectEvent(async () => {
    // `useCurrentBalance` already retries what is not current
    if (!account || !isCurrent) return false;
    const network = NetworkService.getInstance(networkId);
    const latest = await network.getCoinAmount(account.address).catch(() => undefined);
    return latest !== amount;
  });
  useEffect(() => {
    if (ticks === 0) return;
    void hasChanged().then((mustReload) => mustReload && setReloadKey(ticks));
  }, [ticks]);

  return { account, amount, updatedAt, isCurrent, isUpdating, isLoading: loadState === 'running' };
}
