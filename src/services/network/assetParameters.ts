import { createLimiter } from '../../utils/limiter';
import type { Connection } from './connection';
import type { NetworkId } from './networks';
import { readPlainly } from './sdk';

const READS_AT_ONCE = 8;

export interface AssetParameters {
  decimals: number;
  name?: string;
  unitName?: string;
}

interface AssetJson {
  params?: { decimals?: number; name?: string; 'unit-name'?: string };
}

interface Memory {
  inTurn: ReturnType<typeof createLimiter>;
  /** What an asset is called and how it is divided never changes; a failed read is forgotten. */
  known: Map<number, Promise<AssetParameters | undefined>>;
}

const memories = new Map<NetworkId, Memory>();

/** The parameters of many assets; one that can't be read is missing in the answer. */
export async function readAssetParameters(
  connection: Connection,
  assetIds: number[],
): Promise<Map<number, AssetParameters>> {
  const memory = memoryOf(connection.networkId);
  const found = new Map<number, AssetParameters>();
  await Promise.all(
    assetIds.map(async (assetId) => {
      const parameters = await remembered(memory, connection, assetId);
      if (parameters) found.set(assetId, parameters);
    }),
  );
  return found;
}

function memoryOf(networkId: NetworkId): Memory {
  let memory = memories.get(networkId);
  if (!memory) {
    memory = { inTurn: createLimiter(READS_AT_ONCE), known: new Map() };
    memories.set(networkId, memory);
  }
  return memory;
}

function remembered({ inTurn, known }: Memory, { algod }: Connection, assetId: number) {
  const earlier = known.get(assetId);
  if (earlier) return earlier;
  const reading = inTurn(async (): Promise<AssetParameters | undefined> => {
    try {
      const { params } = await readPlainly<AssetJson>(algod.getAssetByID(assetId));
      if (!params) throw new Error('The node describes no asset');
      return { decimals: params.decimals ?? 0, name: params.name, unitName: params['unit-name'] };
    } catch (error) {
      known.delete(assetId);
      console.error(`Failed to fetch asset info for ${assetId}:`, error);
      return undefined;
    }
  });
  known.set(assetId, reading);
  return reading;
}
