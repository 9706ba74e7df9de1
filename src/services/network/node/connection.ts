import type { Algodv2, Indexer } from 'algosdk';

import { LodanApiService } from '@/services/network/api/lodan';
import { getNetworkConfig, type NetworkConfig, type NetworkId } from '@/services/network/networks';
import { createHttpClient } from './httpClient';
import { createLazyClient, loadSdk } from './sdk';
import type { RekeyInfo } from '@/services/network/types';

/** The rekey info of an account as it was in that round. */
export interface KnownRekeyInfo {
  info: RekeyInfo;
  round: number;
  readAt: number;
}

/**
 * The clients and caches of one network. Never changed in place: an operation keeps the connection that it started
 * with, so switching the network meanwhile can't mix the data of two networks.
 */
export interface Connection {
  readonly networkId: NetworkId;
  readonly config: NetworkConfig;
  readonly algod: Algodv2;
  readonly indexer: Indexer;
  readonly lodan?: LodanApiService;
  /** By address. */
  readonly rekeyInfo: Map<string, KnownRekeyInfo>;
}

export function openConnection(networkId: NetworkId): Connection {
  const config = getNetworkConfig(networkId);
  const { token, algodUrl, indexerUrl } = config;
  const node = createHttpClient(algodUrl, token ? { 'X-Algo-API-Token': token } : {});
  const index = createHttpClient(indexerUrl, token ? { 'X-Indexer-API-Token': token } : {});
  return {
    networkId,
    config,
    algod: createLazyClient(async () => new (await loadSdk()).Algodv2(node, algodUrl)),
    indexer: createLazyClient(async () => new (await loadSdk()).Indexer(index, indexerUrl)),
    lodan: openLodan(config),
    rekeyInfo: new Map(),
  };
}

function openLodan({ features, lodanApiUrl }: NetworkConfig): LodanApiService | undefined {
  if (!features.lodan || !lodanApiUrl) return undefined;
  const lodan = LodanApiService.getInstance();
  lodan.updateConfig({ baseUrl: lodanApiUrl });
  return lodan;
}
