import { retryIfTruncated } from '@/platform/http/truncatedResponses';
import { processInChunks } from '@/utils/async/processInChunks';
import type { NetworkId } from '@/services/network/networks';
import { findBridgedToken } from '@/services/network/tokens/bridgedTokens';
import type { AssetBalance } from '@/services/network/types';
import type { Connection } from './connection';
import { RateLimit } from './rateLimit';
import {
  askAsset,
  type AskChain,
  askContract,
  askEither,
  type AssetParameters,
  type Told,
} from './tokenQuestions';

interface Memory {
  pace: RateLimit;
  /** What a token is called and how it is divided never changes. */
  known: Map<number, Told>;
  /** Known from an earlier run only, in which a node may have been wrong. */
  doubtful: Set<number>;
  reading: Map<number, Promise<Told | undefined>>;
}

const COIN_DECIMALS = 6;
/** Doubtful ones, with each balance. */
const ASKED_AGAIN = 8;

const memories = new Map<NetworkId, Memory>();

/** The parameters of many assets; one that can't be read is missing in the answer. */
export async function readAssetParameters(
  connection: Connection,
  assetIds: number[],
): Promise<Map<number, AssetParameters>> {
  await learn(connection, assetIds, askAsset);
  return knownAssetParameters(connection.networkId, assetIds);
}

/** Has ARC-200 tokens' contracts tell how they are divided, for `knownAssetParameters`. */
export const learnContracts = (connection: Connection, contractIds: number[], asker: string) =>
  learn(connection, contractIds, askContract(asker));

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
  const before = memoryOf(connection.networkId).known.get(tokenId)?.decimals;
  const now = (await read(connection, tokenId, askEither(asker)))?.decimals;
  return before === undefined || before === now ? now : undefined;
}

/** Those that need no question any more. */
export function knownAssetParameters(
  networkId: NetworkId,
  assetIds: number[],
): Map<number, AssetParameters> {
  const { known } = memoryOf(networkId);
  const found = new Map<number, AssetParameters>();
  for (const assetId of assetIds) {
    const parameters = known.get(assetId);
    if (parameters && isDivided(parameters)) found.set(assetId, parameters);
  }
  return found;
}

const isDivided = (told: Told): told is AssetParameters => told.decimals !== undefined;

/**
 * Takes a token's parameters from a row of an earlier balance. Only the node gives unit names: an asset's row without
 * one may hold what others said, or nothing, because the node could not be asked.
 */
export function recallAssetParameters(networkId: NetworkId, row: AssetBalance): void {
  const { known, doubtful } = memoryOf(networkId);
  const { assetId, assetType, decimals, decimalsUnknown, name, unitName } = row;
  if (known.has(assetId) || assetId === 0 || decimalsUnknown) return;
  if (assetType === 'asa' && unitName === undefined) return;
  if (decimals !== (findBridgedToken(networkId, assetId)?.decimals ?? decimals)) return;
  known.set(assetId, { decimals, name, unitName });
  doubtful.add(assetId);
}

function memoryOf(networkId: NetworkId): Memory {
  let memory = memories.get(networkId);
  if (!memory) {
    memory = { pace: new RateLimit(), known: new Map(), doubtful: new Set(), reading: new Map() };
    memories.set(networkId, memory);
  }
  return memory;
}

async function learn(connection: Connection, tokenIds: number[], ask: AskChain): Promise<void> {
  const { known, doubtful } = memoryOf(connection.networkId);
  const open = tokenIds.filter((id) => doubtful.has(id));
  const first = Math.floor(Math.random() * open.length);
  // Nobody waits for these: what they bring is in the next balance
  for (const id of open.slice(first, first + ASKED_AGAIN)) void read(connection, id, ask);
  const missing = tokenIds.filter((id) => !known.has(id));
  await Promise.all(
    await processInChunks(missing, (id) => known.has(id) || read(connection, id, ask)),
  );
}

/** Nothing when no answer came, or one that can't be true. */
function read(connection: Connection, tokenId: number, ask: AskChain): Promise<Told | undefined> {
  const { pace, known, doubtful, reading } = memoryOf(connection.networkId);
  const answer =
    reading.get(tokenId) ??
    pace
      .ask(() => retryIfTruncated(() => ask(connection, tokenId)))
      .then((told) => {
        const bridged = findBridgedToken(connection.networkId, tokenId)?.decimals;
        const { decimals = bridged } = told;
        if (decimals !== (bridged ?? decimals)) throw new Error(`It has ${bridged} decimals`);
        known.set(tokenId, { ...told, decimals });
        doubtful.delete(tokenId);
        return known.get(tokenId);
      })
      .catch((error) => {
        console.error(`Failed to fetch asset info for ${tokenId}:`, error);
        return undefined;
      })
      .finally(() => reading.delete(tokenId));
  reading.set(tokenId, answer);
  return answer;
}
