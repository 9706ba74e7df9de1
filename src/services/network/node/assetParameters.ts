import { processInChunks } from '@/utils/async/processInChunks';
import type { NetworkId } from '@/services/network/networks';
import { findBridgedToken } from '@/services/network/tokens/bridgedTokens';
import type { AssetBalance } from '@/services/network/types';
import type { Connection } from './connection';
import { RateLimit } from './rateLimit';
import {
  fetchAssetParameters,
  type FetchParameters,
  fetchContractParameters,
  fetchTokenParameters,
  type AssetParameters,
  type TokenParameters,
} from './tokenParameters';

interface ParameterCache {
  rateLimit: RateLimit;
  /** Kept for as long as the app runs, as a token's name and decimals never change. */
  parameters: Map<number, TokenParameters>;
  /** Ids whose parameters come from a stored balance. The node may have been wrong then, so they are fetched again. */
  unconfirmed: Set<number>;
  inFlight: Map<number, Promise<TokenParameters | undefined>>;
}

const COIN_DECIMALS = 6;

const caches = new Map<NetworkId, ParameterCache>();

/**
 * The parameters of many assets, by id. Assets that can't be read are missing. With a `sender`, the ids can also be those
 * of ARC-200 tokens, of which only the decimals are read.
 */
export async function readAssetParameters(
  connection: Connection,
  assetIds: number[],
  sender?: string,
): Promise<Map<number, AssetParameters>> {
  const fetch = sender ? fetchTokenParameters(sender) : fetchAssetParameters;
  await loadParameters(connection, assetIds, fetch);
  return getCachedParameters(connection.networkId, assetIds);
}

/** Fetches the decimals of ARC-200 tokens from their contracts, so that `getCachedParameters` has them. */
export const loadContractParameters = (
  connection: Connection,
  contractIds: number[],
  sender: string,
) => loadParameters(connection, contractIds, fetchContractParameters(sender));

/**
 * The decimals of an asset or an ARC-200 token, always fetched from the chain, as amounts to send depend on them.
 * Undefined when they can't be read or differ from the cached ones: one of the two responses is wrong.
 */
export async function readDecimals(
  connection: Connection,
  tokenId: number,
  sender: string,
): Promise<number | undefined> {
  if (tokenId === 0) return COIN_DECIMALS;
  const cached = getCache(connection.networkId).parameters.get(tokenId)?.decimals;
  const fetched = (await fetchAndCache(connection, tokenId, fetchTokenParameters(sender)))
    ?.decimals;
  return cached === undefined || cached === fetched ? fetched : undefined;
}

/** The parameters that are known without a request, by id. */
export function getCachedParameters(
  networkId: NetworkId,
  assetIds: number[],
): Map<number, AssetParameters> {
  const cache = getCache(networkId);
  const found = new Map<number, AssetParameters>();
  for (const assetId of assetIds) {
    const parameters = cache.parameters.get(assetId);
    if (parameters && hasDecimals(parameters)) found.set(assetId, parameters);
  }
  return found;
}

const hasDecimals = (parameters: TokenParameters): parameters is AssetParameters =>
  parameters.decimals !== undefined;

/**
 * Fills the cache from a row of a stored balance. Rows of assets without a unit name are ignored: unit names come only
 * from the node, so such a row was made without the node's parameters.
 */
export function seedAssetParameters(networkId: NetworkId, row: AssetBalance): void {
  const { parameters, unconfirmed } = getCache(networkId);
  const { assetId, assetType, decimals, decimalsUnknown, name, unitName } = row;
  if (parameters.has(assetId) || assetId === 0 || decimalsUnknown) return;
  if (assetType === 'asa' && unitName === undefined) return;
  if (decimals !== (findBridgedToken(networkId, assetId)?.decimals ?? decimals)) return;
  parameters.set(assetId, { decimals, name, unitName });
  unconfirmed.add(assetId);
}

function getCache(networkId: NetworkId): ParameterCache {
  let cache = caches.get(networkId);
  if (!cache) {
    cache = {
      rateLimit: new RateLimit(),
      parameters: new Map(),
      unconfirmed: new Set(),
      inFlight: new Map(),
    };
    caches.set(networkId, cache);
  }
  return cache;
}

async function loadParameters(
  connection: Connection,
  tokenIds: number[],
  fetch: FetchParameters,
): Promise<void> {
  const { parameters, unconfirmed } = getCache(connection.networkId);
  const toRecheck = tokenIds.filter((id) => unconfirmed.has(id));
  const rechecked = toRecheck[Math.floor(Math.random() * toRecheck.length)];
  // Only one with each balance, as nothing is sent with these (see `readDecimals`). A correction appears in the next one
  if (rechecked !== undefined) void fetchAndCache(connection, rechecked, fetch);
  const missing = tokenIds.filter((id) => !parameters.has(id));
  await Promise.all(
    await processInChunks(
      missing,
      (id) => parameters.has(id) || fetchAndCache(connection, id, fetch),
    ),
  );
}

/** Undefined when the request fails or the decimals contradict those that the app knows of the bridge's tokens. */
function fetchAndCache(
  connection: Connection,
  tokenId: number,
  fetch: FetchParameters,
): Promise<TokenParameters | undefined> {
  const { rateLimit, parameters, unconfirmed, inFlight } = getCache(connection.networkId);
  const request =
    inFlight.get(tokenId) ??
    rateLimit
      .run(() => fetch(connection, tokenId))
      .then((fetched) => {
        const bridged = findBridgedToken(connection.networkId, tokenId)?.decimals;
        const { decimals = bridged } = fetched;
        if (decimals !== (bridged ?? decimals)) throw new Error(`It has ${bridged} decimals`);
        parameters.set(tokenId, { ...fetched, decimals });
        unconfirmed.delete(tokenId);
        return parameters.get(tokenId);
      })
      .catch((error) => {
        console.error(`Failed to fetch asset info for ${tokenId}:`, error);
        return undefined;
      })
      .finally(() => inFlight.delete(tokenId));
  inFlight.set(tokenId, request);
  return request;
}
