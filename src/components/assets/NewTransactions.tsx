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
  /** The times of the newest transaction and the newest ARC-200 transfer on each network. */
  const known = useRef<Record<string, number[]>>({});

  const lookOn = async (id: NetworkId, address: string): Promise<boolean> => {
    const network = NetworkService.getInstance(id);
    try {
      const newest = await network.getAllTransactionHistory(address, ROWS).then(
        ({ spans }) => spans.map(({ until }) => until),
        // Only the service that lists ARC-200 transfers may be down
        async () => (await network.getTransactionHistory(address, 1)).map((row) => row.timestamp),
      );
      const key = `${id} ${address}`;
      const last = known.current[key] ?? [];
      known.current[key] = Object.assign([...last], newest);
      return newest.some((time, i) => time !== last[i]);
    } catch {
      return true; // nobody knows: the balances then say whether they are still current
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
