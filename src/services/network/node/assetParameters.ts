import { retryIfTruncated } from '@/platform/http/truncatedResponses';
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
  /** What a token is called and how it is divided never changes. */
  parameters: Map<number, TokenParameters>;
  /** Known from an earlier run only, in which a node may have been wrong. */
  unconfirmed: Set<number>;
  inFlight: Map<number, Promise<TokenParameters | undefined>>;
}

const COIN_DECIMALS = 6;
/** Doubtful ones, with each balance. */
const MAX_RECHECKS = 8;

const caches = new Map<NetworkId, ParameterCache>();

/** The parameters of many assets; one that can't be read is missing in the answer. */
export async function readAssetParameters(
  connection: Connection,
  assetIds: number[],
): Promise<Map<number, AssetParameters>> {
  await loadParameters(connection, assetIds, fetchAssetParameters);
  return getCachedParameters(connection.networkId, assetIds);
}

/** Has ARC-200 tokens' contracts tell how they are divided, for `knownAssetParameters`. */
export const loadContractParameters = (
  connection: Connection,
  contractIds: number[],
  asker: string,
) => loadParameters(connection, contractIds, fetchContractParameters(asker));

/**
 * How an asset or an ARC-200 token is divided, as the chain says now. For money: nothing when nobody can tell, or
 * when the answer before was another. One alone may be wrong.
 */
export async function readDecimals(
  connection: Connection,
  tokenId: number,
  asker: string,
): Promise<number | undefined> {
  if (tokenId === 0) return COIN_DECIMALS;
  const before = getCache(connection.networkId).parameters.get(tokenId)?.decimals;
  const now = (await fetchAndCache(connection, tokenId, fetchTokenParameters(asker)))?.decimals;
  return before === undefined || before === now ? now : undefined;
}

/** Those that need no question any more. */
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

const hasDecimals = (told: TokenParameters): told is AssetParameters => told.decimals !== undefined;

/**
 * Takes a token's parameters from a row of an earlier balance. Only the node gives unit names: an asset's row without
 * one may hold what others said, or nothing, because the node could not be asked.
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
  let memory = caches.get(networkId);
  if (!memory) {
    memory = {
      rateLimit: new RateLimit(),
      parameters: new Map(),
      unconfirmed: new Set(),
      inFlight: new Map(),
    };
    caches.set(networkId, memory);
  }
  return memory;
}

async function loadParameters(
  connection: Connection,
  tokenIds: number[],
  ask: FetchParameters,
): Promise<void> {
  const { parameters, unconfirmed } = getCache(connection.networkId);
  const open = tokenIds.filter((id) => unconfirmed.has(id));
  const first = Math.floor(Math.random() * open.length);
  // Nobody waits for these: what they bring is in the next balance
  for (const id of open.slice(first, first + MAX_RECHECKS)) void fetchAndCache(connection, id, ask);
  const missing = tokenIds.filter((id) => !parameters.has(id));
  await Promise.all(
    await processInChunks(
      missing,
      (id) => parameters.has(id) || fetchAndCache(connection, id, ask),
    ),
  );
}

/** Nothing when no answer came, or one that can't be true. */
function fetchAndCache(
  connection: Connection,
  tokenId: number,
  ask: FetchParameters,
): Promise<TokenParameters | undefined> {
  const { rateLimit, parameters, unconfirmed, inFlight } = getCache(connection.networkId);
  const answer =
    inFlight.get(tokenId) ??
    rateLimit
      .run(() => retryIfTruncated(() => ask(connection, tokenId)))
      .then((told) => {
        const bridged = findBridgedToken(connection.networkId, tokenId)?.decimals;
        const { decimals = bridged } = told;
        if (decimals !== (bridged ?? decimals)) throw new Error(`It has ${bridged} decimals`);
        parameters.set(tokenId, { ...told, decimals });
        unconfirmed.delete(tokenId);
        return parameters.get(tokenId);
      })
      .catch((error) => {
        console.error(`Failed to fetch asset info for ${tokenId}:`, error);
        return undefined;
      })
      .finally(() => inFlight.delete(tokenId));
  inFlight.set(tokenId, answer);
  return answer;
}
