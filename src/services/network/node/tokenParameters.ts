import { fetchInWorker } from '@/platform/http/fetchInWorker';
import { parseCompleteJson } from '@/platform/http/truncatedResponses';
import { statusOf } from '@/services/network/api/failures';
import { sanitizeText } from '@/utils/sanitizeText';
import type { Connection } from './connection';
import { DEFAULT_TIMEOUT } from './httpClient';

export interface AssetParameters {
  decimals: number;
  name?: string;
  unitName?: string;
}

/** What the chain says of an asset or of an ARC-200 token. A contract may not tell how it is divided. */
export type TokenParameters = Partial<AssetParameters>;
export type FetchParameters = (connection: Connection, tokenId: number) => Promise<TokenParameters>;

interface AssetJson {
  params?: { decimals?: number; name?: string; 'unit-name'?: string };
}

export const fetchAssetParameters: FetchParameters = async ({ config }, assetId) => {
  const { ok, status, text } = await fetchInWorker({
    url: `${config.algodUrl.replace(/\/$/, '')}/v2/assets/${assetId}`,
    headers: config.token ? { 'X-Algo-API-Token': config.token } : {},
    timeout: DEFAULT_TIMEOUT,
  });
  if (!ok) {
    const failure = new Error(`The node answered with status ${status}`);
    throw Object.assign(failure, { response: { status } });
  }
  const { params } = parseCompleteJson(text) as AssetJson; // the total may lose digits, and is not read
  if (!params) throw new Error('The node describes no asset');
  const { decimals = 0, name, 'unit-name': unitName } = params;
  return {
    decimals,
    name: name && sanitizeText(name),
    unitName: unitName && sanitizeText(unitName),
  };
};

/** Contracts are asked in somebody's name, who must have coins enough for a fee that nobody pays. */
export const fetchContractParameters =
  (asker: string): FetchParameters =>
  async (connection, contractId) => {
    const { readContractDecimals } = await import('./contractSimulation');
    return { decimals: await readContractDecimals(contractId, asker, connection) };
  };

/** On one network no asset and no contract have the same id. */
export const fetchTokenParameters =
  (asker: string): FetchParameters =>
  async (connection, id) => {
    try {
      return await fetchAssetParameters(connection, id);
    } catch (error) {
      const told =
        statusOf(error) === 404 ? await fetchContractParameters(asker)(connection, id) : {};
      if (told.decimals === undefined) throw error;
      return told;
    }
  };
