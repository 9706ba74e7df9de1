import { useEffect, useMemo } from 'react';

import { useVisibility } from '@/components/hooks/useVisibility';
import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { fillGaps } from '@/services/network/balances/fillGaps';
import { balanceOn } from '@/services/network/balances/multiNetworkBalance';
import { NetworkService } from '@/services/network/NetworkService';
import type { NetworkId } from '@/services/network/networks';
import type { AccountBalance } from '@/services/network/types';
import { useCurrentNetwork } from '@/stores/networkStore';
import {
  useAccountBalance,
  useAccounts,
  useMultiNetworkBalance,
  useWalletStore,
} from '@/stores/walletStore';

/** What the account has on the swap's network. The wallet store knows only the active one. */
export function useSwapBalance(accountId: string, networkId: NetworkId) {
  const address = useAccounts().find(({ id }) => id === accountId)?.address;
  const isActive = useCurrentNetwork() === networkId;
  const stored = useAccountBalance(accountId);
  const merged = useMultiNetworkBalance(accountId).balance;
  const { isVisible } = useVisibility();
  const { answer, askAgain } = useDebouncedQuery(
    !isActive && address ? `${networkId} ${address}` : undefined,
    async () => ({ balance: await readBalance(address!, networkId) }),
  );
  const load = useWalletStore((state) => state.loadAccountBalance);

  useEffect(() => {
    if (isActive && isVisible) void load(accountId);
  }, [accountId, isActive, isVisible, load]);

  const read = isActive ? stored.balance : answer?.balance;
  const balance = useMemo(
    () => read && fillGaps(read, merged && balanceOn(networkId, merged)?.balance),
    [read, merged, networkId],
  );
  return {
    balance,
    hasFailed: !balance && (isActive ? !!stored.error : !!answer),
    reload: isActive ? () => void load(accountId, true) : askAgain,
  };
}

export async function readBalance(
  address: string,
  networkId: NetworkId,
): Promise<AccountBalance | undefined> {
  try {
    return await NetworkService.getInstance(networkId).getAccountBalance(address);
  } catch (error) {
    console.error('Error loading network balance:', error);
    return undefined;
  }
}
