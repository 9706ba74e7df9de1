import { fetchText } from '@/platform/http/fetchText';
import { parseCompleteJson, retryIfTruncated } from '@/platform/http/truncatedResponses';
import { errorMessage } from '@/utils/errors/errorMessage';
import { quoteUnlessName, sanitizeSymbol } from '@/utils/sanitizeText';
import { parseJsonExact } from '@/utils/json/parseJsonExact';
import type { Connection } from './connection';
import { DEFAULT_TIMEOUT } from './httpClient';
import { logAndRethrow, statusOf } from '@/services/network/api/failures';
import type { AssetRecord, AssetSearchPage } from '@/services/network/types';
import { looksLikeSecret } from '@/utils/looksLikeSecret';
import { parseBaseUnits } from '@/utils/numbers/parseBaseUnits';

interface SearchResponse {
  assets?: { index: number; params: AssetRecord['params'] & { total: number | bigint } }[];
  'next-token'?: string;
}

/** Prefix of the page tokens of a search by unit name, so that the next page searches by unit name too. */
const UNIT_TOKEN_PREFIX = 'unit:';

/** Searches by id when the query begins with a number, else by name, and by unit name when no name matches. */
export function findAssets(
  connection: Connection,
  query: string,
  limit: number,
  nextToken?: string,
): Promise<AssetSearchPage> {
  return logAndRethrow('Failed to search assets:', 'Failed to search assets', async () => {
    if (looksLikeSecret(query)) return { assets: [] };
    const id = /^[+-]?\d+/.exec(query.trim())?.[0];
    if (id) {
      const asset = await getAssetInfo(connection, BigInt(id));
      return { assets: asset ? [asset] : [] };
    }
    const search = async (field: 'name' | 'unit', next?: string): Promise<AssetSearchPage> => {
      const page = await retryIfTruncated(() =>
        requestPage(connection, { limit, [field]: query, next }),
      );
      const { assets, nextToken: token } = readPage(page);
      // Indexers return a token with the last page too
      if (!token || assets.length < limit) return { assets };
      return { assets, nextToken: field === 'unit' ? UNIT_TOKEN_PREFIX + token : token };
    };
    if (nextToken?.startsWith(UNIT_TOKEN_PREFIX))
      return search('unit', nextToken.slice(UNIT_TOKEN_PREFIX.length));
    const page = await search('name', nextToken);
    return page.assets.length > 0 || nextToken ? page : search('unit').catch(() => page);
  });
}

async function getAssetInfo(
  { algod }: Connection,
  assetId: bigint,
): Promise<AssetRecord | undefined> {
  try {
    const { index, params } = await algod.getAssetByID(assetId).do();
    if (!params) return undefined;
    const { name, unitName, total, decimals, creator } = params;
    return toAssetRecord(Number(index), { name, 'unit-name': unitName, total, decimals, creator });
  } catch (error) {
    console.error(`Failed to fetch asset info for ${assetId}:`, error);
    if (statusOf(error) === 404 || /not found/i.test(errorMessage(error))) return undefined;
    throw new Error(`Failed to fetch asset info: ${errorMessage(error)}`, { cause: error });
  }
}

async function requestPage(
  { config }: Connection,
  query: Record<string, string | number | undefined>,
): Promise<SearchResponse> {
  const parameters = new URLSearchParams({ 'include-all': 'false' });
  for (const [name, value] of Object.entries(query)) {
    if (value !== undefined && value !== '') parameters.append(name, String(value));
  }
  const { ok, status, statusText, text } = await fetchText({
    url: `${config.indexerUrl}/v2/assets?${parameters}`,
    headers: { 'X-API-Key': config.token },
    timeout: DEFAULT_TIMEOUT,
  });
  if (!ok)
    throw Object.assign(new Error(`HTTP ${status}: ${statusText}`), { response: { status } });
  return parseCompleteJson(text, parseJsonExact) as SearchResponse;
}

function readPage(page: SearchResponse): AssetSearchPage {
  return {
    assets: (page.assets ?? []).map(({ index, params }) =>
      toAssetRecord(index, { ...params, total: parseBaseUnits(params.total) }),
    ),
    nextToken: page['next-token'] || undefined,
  };
}

function toAssetRecord(index: number, params: AssetRecord['params']): AssetRecord {
  const { name, 'unit-name': unitName } = params;
  const sanitized = {
    name: name && quoteUnlessName(name),
    'unit-name': unitName && sanitizeSymbol(unitName),
  };
  return { index, params: { ...params, ...sanitized } };
}
