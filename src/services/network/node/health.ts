import type { Connection } from './connection';
import type { NetworkStatus } from '@/services/network/types';

const TIME_LIMIT = 10_000;

/** Asks node and indexer at the same time; one that stays silent is as good as one that refuses. */
export async function checkHealth({ algod, indexer }: Connection): Promise<NetworkStatus> {
  const abort = new AbortController();
  const timer = setTimeout(() => abort.abort(), TIME_LIMIT);
  const options = { signal: abort.signal };
  const [node, index] = await Promise.allSettled([
    algod.status().do(undefined, options),
    indexer.makeHealthCheck().do(undefined, options),
  ]);
  clearTimeout(timer);
  const indexerHealth = index.status === 'fulfilled';
  return {
    isConnected: node.status === 'fulfilled' && indexerHealth,
    lastSync: Date.now(),
    algodHeight: node.status === 'fulfilled' ? Number(node.value.lastRound) : 0,
    indexerHealth,
  };
}
