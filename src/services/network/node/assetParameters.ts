import { fetchAside } from '@/platform/http/fetchAside';
import { parseWhole, untilWhole } from '@/platform/http/wholeAnswers';
import { inTurns } from '@/utils/async/inTurns';
import type { Connection } from './connection';
import { Pace } from './pace';
import type { NetworkId } from '@/services/network/networks';
import { TIME_LIMIT } from './httpClient';
import type { AssetBalance } from '@/services/network/types';

export interface AssetParameters {
  decimals: number;
  name?: string;
  unitName?: string;
}

interface AssetJson {
  params?: { decimals?: number; name?: string; 'unit-name'?: string };
}

interface Memory {
  pace: Pace;
  /** What an asset is called and how it is divided never changes. */
  known: Map<number, AssetParameters>;
  reading: Map<number, Promise<void>>;
}

const memories = new Map<NetworkId, Memory>();

/** The parameters of many assets; one that can't be read is missing in the answer. */
export async function readAssetParameters(
  connection: Connection,
  assetIds: number[],
): Promise<Map<number, AssetParameters>> {
  const memory = memoryOf(connection.networkId);
  const missing = assetIds.filter((assetId) => !memory.known.has(assetId));
  await Promise.all(await inTurns(missing, (assetId) => learn(memory, connection, assetId)));
  return knownAssetParameters(connection.networkId, assetIds);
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
    if (parameters) found.set(assetId, parameters);
  }
  return found;
}

/**
 * Takes an asset's parameters from a row of an earlier balance. Only the node gives unit names: a row without one
 * may hold what others said, or nothing, because the node could not be asked.
 */
export function recallAssetParameters(networkId: NetworkId, row: AssetBalance): void {
  const { known } = memoryOf(networkId);
  const { assetId, assetType, decimals, name, unitName } = row;
  if (assetType !== 'asa' || unitName === undefined || known.has(assetId)) return;
  known.set(assetId, { decimals, name, unitName });
}

function memoryOf(networkId: NetworkId): Memory {
  let memory = memories.get(networkId);
  if (!memory) {
    memory = { pace: new Pace(), known: new Map(), reading: new Map() };
    memories.set(networkId, memory);
  }
  return memory;
}

function learn(memory: Memory, connection: Connection, assetId: number) {
  const { pace, known, reading } = memory;
  if (known.has(assetId)) return undefined;
  const read =
    reading.get(assetId) ??
    pace
      .ask(() => untilWhole(() => askNode(connection, assetId)))
      .then((parameters) => void known.set(assetId, parameters))
      .catch((error) => console.error(`Failed to fetch asset info for ${assetId}:`, error))
      .finally(() => reading.delete(assetId));
  reading.set(assetId, read);
  return read;
}

async function askNode({ config }: Connection, assetId: number): Promise<AssetParameters> {
  const { ok, status, text } = await fetchAside({
    url: `${config.algodUrl.replace(/\/$/, '')}/v2/assets/${assetId}`,
    headers: config.token ? { 'X-Algo-API-Token': config.token } : {},
    timeout: TIME_LIMIT,
  });
  if (!ok) {
    const failure = new Error(`The node answered with status ${status}`);
    throw Object.assign(failure, { response: { status } });
  }
  const { params } = parseWhole(text) as AssetJson; // the total may lose digits, and is not read
  if (!params) throw new Error('The node describes no asset');
  return { decimals: params.decimals ?? 0, name: params.name, unitName: params['unit-name'] };
}
