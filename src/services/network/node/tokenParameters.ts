import { fetchInWorker } from '@/platform/http/fetchInWorker';
import { parseCompleteJson, retryIfLost } from '@/platform/http/truncatedResponses';
import { statusOf } from '@/services/network/api/failures';
import { isValidDecimals } from '@/utils/numbers/decimalAmount';
import { quoteUnlessName, sanitizeSymbol } from '@/utils/sanitizeText';
import type { Connection } from './connection';
import { DEFAULT_TIMEOUT } from './httpClient';

export interface AssetParameters {
  decimals: number;
  name?: string;
  unitName?: string;
}

/** Of an asset or an ARC-200 token. Some contracts have no method that returns the decimals. */
export type TokenParameters = Partial<AssetParameters>;
export type FetchParameters = (connection: Connection, tokenId: number) => Promise<TokenParameters>;

interface AssetJson {
  params?: { decimals?: number; name?: string; 'unit-name'?: string };
}

export const fetchAssetParameters: FetchParameters = async ({ config }, assetId) => {
  const { params } = await retryIfLost(async () => {
    const { ok, status, text } = await fetchInWorker({
      url: `${config.algodUrl.replace(/\/$/, '')}/v2/assets/${assetId}`,
      headers: config.token ? { 'X-Algo-API-Token': config.token } : {},
      timeout: DEFAULT_TIMEOUT,
    });
    if (!ok) {
      const failure = new Error(`The node answered with status ${status}`);
      throw Object.assign(failure, { response: { status } });
    }
    return parseCompleteJson(text) as AssetJson; // a large `total` may lose digits, but isn't used
  });
  if (!params) throw new Error('The node describes no asset');
  const { decimals = 0, name, 'unit-name': unitName } = params;
  if (!isValidDecimals(decimals)) throw new Error('The node gives no valid decimals');
  return {
    decimals,
    name: name && quoteUnlessName(name),
    unitName: unitName && sanitizeSymbol(unitName),
  };
};

/** Simulates a call, which needs a sender with enough coins for the fee, although nothing is charged. */
export const fetchContractParameters =
  (sender: string): FetchParameters =>
  async (connection, contractId) => {
    const { readContractDecimals } = await import('./contractSimulation');
    return { decimals: await readContractDecimals(contractId, sender, connection) };
  };

/** For an id of either kind. On one network an asset and a contract never have the same id. */
export const fetchTokenParameters =
  (sender: string): FetchParameters =>
  async (connection, id) => {
    try {
      return await fetchAssetParameters(connection, id);
    } catch (error) {
      const parameters =
        statusOf(error) === 404 ? await fetchContractParameters(sender)(connection, id) : {};
      if (parameters.decimals === undefined) throw error;
      return parameters;
    }
  };
