import { useEffect, useEffectEvent, useRef } from 'react';

import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { useTicks } from '@/components/hooks/useTicks';
import { AVAILABLE_NETWORKS, type NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { useWalletStore } from '@/stores/walletStore';

interface NewTransactionsProps {
  accountId: string;
  /** The balances may have changed. */
  onFound: () => void;
}

/** More than one, as some have no record in the history, and older ones would be requested then. */
const ROWS = 5;

/**
 * Looks for new transactions while the screen is visible. Only they reload the balances, as an account can have thousands
 * of assets. This is a component, because the whole screen would render again with each tick.
 */
export function NewTransactions({ accountId, onFound }: NewTransactionsProps) {
  const ticks = useTicks();
  const { run } = useOneAtATime();
  /** The times of the newest ones on each network. */
  const known = useRef<Record<string, string>>({});

  const lookOn = async (id: NetworkId, address: string): Promise<boolean> => {
    try {
      const page = await NetworkService.getInstance(id).getAllTransactionHistory(address, ROWS);
      const newest = page.spans.map(({ until }) => until).join();
      const key = `${id} ${address}`;
      const isNew = newest !== known.current[key];
      known.current[key] = newest;
      return isNew;
    } catch {
      return false; // what is shown is still the latest that is known
    }
  };
  const look = useEffectEvent(async () => {
    const { wallet } = useWalletStore.getState();
    const address = wallet?.accounts.find(({ id }) => id === accountId)?.address;
    if (!address) return;
    const results = await Promise.all(AVAILABLE_NETWORKS.map((id) => lookOn(id, address)));
    if (results.includes(true)) onFound();
  });

  useEffect(() => {
    if (ticks > 0) void run(() => look());
  }, [ticks, run]);
  return null;
}
