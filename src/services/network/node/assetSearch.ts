import { fetchText } from '@/platform/http/fetchText';
import { parseCompleteJson, retryIfTruncated } from '@/platform/http/truncatedResponses';
import { errorMessage } from '@/utils/errors/errorMessage';
import { sanitizeText } from '@/utils/sanitizeText';
import { parseJsonExact } from '@/utils/json/parseJsonExact';
import type { Connection } from './connection';
import { DEFAULT_TIMEOUT } from './httpClient';
import { logAndRethrow, statusOf } from '@/services/network/api/failures';
import type { AssetRecord, AssetSearchPage } from '@/services/network/types';
import { looksLikeSecret } from '@/utils/looksLikeSecret';
import { parseBaseUnits } from '@/utils/numbers/parseBaseUnits';

interface SearchAnswer {
  assets?: { index: number; params: AssetRecord['params'] & { total: number | bigint } }[];
  'next-token'?: string;
}

/** Marks the token of a search that went by unit name, and must go on so. */
const BY_UNIT = 'unit:';

/** By id when the query begins with a number, else by name, and by unit name when no name matches. */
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
      const page = await retryIfTruncated(() => ask(connection, { limit, [field]: query, next }));
      const { assets, nextToken: token } = readPage(page);
      // An indexer gives a token with the last page too
      if (!token || assets.length < limit) return { assets };
      return { assets, nextToken: field === 'unit' ? BY_UNIT + token : token };
    };
    if (nextToken?.startsWith(BY_UNIT)) return search('unit', nextToken.slice(BY_UNIT.length));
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
    return describe(Number(index), { name, 'unit-name': unitName, total, decimals, creator });
  } catch (error) {
    console.error(`Failed to fetch asset info for ${assetId}:`, error);
    if (statusOf(error) === 404 || /not found/i.test(errorMessage(error))) return undefined;
    throw new Error(`Failed to fetch asset info: ${errorMessage(error)}`, { cause: error });
  }
}

async function ask(
  { config }: Connection,
  query: Record<string, string | number | undefined>,
): Promise<SearchAnswer> {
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
  return parseCompleteJson(text, parseJsonExact) as SearchAnswer;
}

function readPage(page: SearchAnswer): AssetSearchPage {
  return {
    assets: (page.assets ?? []).map(({ index, params }) =>
      describe(index, { ...params, total: parseBaseUnits(params.total) }),
    ),
    nextToken: page['next-token'] || undefined,
  };
}

function describe(index: number, params: AssetRecord['params']): AssetRecord {
  const { name, 'unit-name': unitName } = params;
  const texts = {
    name: name && sanitizeText(name),
    'unit-name': unitName && sanitizeText(unitName),
  };
  return { index, params: { ...params, ...texts } };
}
