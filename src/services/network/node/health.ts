import type { Connection } from './connection';
import { SHORT_TIMEOUT } from './httpClient';
import type { NetworkStatus } from '@/services/network/types';

export async function checkHealth({ algod, indexer }: Connection): Promise<NetworkStatus> {
  const options = { timeout: SHORT_TIMEOUT };
  const [node, index] = await Promise.allSettled([
    algod.status().do(undefined, options),
    indexer.makeHealthCheck().do(undefined, options),
  ]);
  const indexerHealth = index.status === 'fulfilled';
  return {
    isConnected: node.status === 'fulfilled' && indexerHealth,
    lastSync: Date.now(),
    algodHeight: node.status === 'fulfilled' ? Number(node.value.lastRound) : 0,
    indexerHealth,
  };
}
