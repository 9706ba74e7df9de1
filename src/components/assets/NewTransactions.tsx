import { useEffect, useEffectEvent, useRef } from 'react';

import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { useTicks } from '@/components/hooks/useTicks';
import { LodanApiService } from '@/services/network/api/lodan';
import { AVAILABLE_NETWORKS, type NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { useWalletStore } from '@/stores/walletStore';
import { toJson } from '@/utils/json/bigintJson';
import { isBalanceComplete } from './useCurrentBalance';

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
  const lastAnswers = useRef(new Map<string, string>());
  /** How often in a row something could not be found out. */
  const silences = useRef(0);

  /** Whether the answer differs from the last one. Undefined if there is none. */
  const isNew = async (question: string, answering: Promise<string>) => {
    const answer = await answering.catch(() => undefined);
    if (answer === undefined) return undefined;
    const last = lastAnswers.current.get(question);
    lastAnswers.current.set(question, answer);
    return answer !== last;
  };

  const lookOn = async (id: NetworkId, address: string) => {
    const network = NetworkService.getInstance(id);
    const about = `${id} ${address}`;
    const [transactions, tokens] = await Promise.all([
      isNew(`transaction ${about}`, readNewestTransaction(network, address)),
      network.isFeatureAvailable('lodan') && isNew(`token ${about}`, readNewestTransfer(address)),
    ]);
    const coinsAndAssets =
      transactions ?? (await isNew(`node ${about}`, readNode(network, address)));
    return [coinsAndAssets, tokens];
  };
  const look = useEffectEvent(async () => {
    const { wallet } = useWalletStore.getState();
    const address = wallet?.accounts.find(({ id }) => id === accountId)?.address;
    if (!address) return;
    const found = await Promise.all(AVAILABLE_NETWORKS.map((id) => lookOn(id, address)));
    const results = found.flat();
    silences.current = results.includes(undefined) ? silences.current + 1 : 0;
    // If nobody can tell, the balances are loaded: they say what is not current, and are retried until it is. If they lack
    // nothing, they are loaded less and less often, after 1, 2, 4, 8 … silences
    const isDue = Number.isInteger(Math.log2(silences.current)) && isBalanceComplete(accountId);
    if (results.includes(true) || isDue) onFound();
  });

  useEffect(() => {
    if (ticks > 0) void run(() => look());
  }, [ticks, run]);
  return null;
}

async function readNewestTransaction(network: NetworkService, address: string): Promise<string> {
  const [newest] = await network.getTransactionHistory(address, ROWS);
  return newest?.id ?? '';
}

async function readNewestTransfer(address: string): Promise<string> {
  const { transfers } = await LodanApiService.getInstance().getArc200Transfers(
    address,
    undefined,
    0,
    1,
  );
  return transfers[0]?.transactionId ?? '';
}

/** Larger than the newest transactions, and only needed while the indexer is down. */
async function readNode(network: NetworkService, address: string): Promise<string> {
  const { amount, holdings } = await network.getNodeAccount(address);
  return toJson([amount, holdings]);
}
