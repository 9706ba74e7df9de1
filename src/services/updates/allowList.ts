import { endpoints } from '@/platform/environment';
import { fetchText } from '@/platform/http/fetchText';
import { generalStorage } from '@/platform/storage/generalStorage';
import { parseJson } from '@/utils/json/parseJson';

/** The updates that the product's website allows. An update also needs a valid signature. */
export interface UpdateAllowList {
  validUpdates: { ids: string[] }[];
  revokedUpdates?: string[];
}

interface FetchOptions {
  /** Loads the list again even if the cached one is recent. */
  skipCache?: boolean;
}

const CACHE_KEY = '@update/validationCache';
const CACHE_TTL_MS = 300_000;
const TIMEOUT_MS = 15_000;

/** Checks for arrays, as `includes` also exists for strings and would match parts of an id. */
function isAllowList(value: unknown): value is UpdateAllowList {
  const { validUpdates, revokedUpdates } = (value ?? {}) as Partial<UpdateAllowList>;
  return (
    Array.isArray(validUpdates) &&
    validUpdates.every((record) => Array.isArray(record?.ids)) &&
    Array.isArray(revokedUpdates ?? [])
  );
}

async function readCache(): Promise<UpdateAllowList | undefined> {
  const stored = await generalStorage.getItem(CACHE_KEY);
  return parseJson(stored, ({ data, timestamp }: { data: unknown; timestamp: number }) => {
    const age = Date.now() - timestamp;
    return age >= 0 && age < CACHE_TTL_MS && isAllowList(data) ? data : undefined;
  });
}

/** Returns the published list, or undefined if it can't be loaded. */
export async function fetchValidUpdates({ skipCache }: FetchOptions = {}): Promise<
  UpdateAllowList | undefined
> {
  try {
    const cached = skipCache ? undefined : await readCache();
    if (cached) return cached;
    const { ok, status, text } = await fetchText({
      url: `${endpoints.website}/valid_app_updates.json`,
      headers: { 'Cache-Control': 'no-cache' },
      timeout: TIMEOUT_MS,
    });
    if (!ok) {
      console.warn(`Failed to fetch valid updates: ${status}`);
      return undefined;
    }
    const data = JSON.parse(text) as UpdateAllowList;
    await generalStorage.setItem(CACHE_KEY, JSON.stringify({ data, timestamp: Date.now() }));
    return data;
  } catch (error) {
    console.warn('Failed to fetch valid updates:', error);
    return undefined;
  }
}

/** Whether the update is listed and not revoked. Undefined if the list can't be loaded. Throws if it is malformed. */
export async function validateUpdate(
  id: string,
  options?: FetchOptions,
): Promise<boolean | undefined> {
  const list = await fetchValidUpdates(options);
  if (!list) return undefined;
  if (!isAllowList(list)) throw new Error('The list of valid updates is malformed');
  if (list.revokedUpdates?.includes(id)) {
    console.warn(`Update ${id} has been revoked`);
    return false;
  }
  const isListed = list.validUpdates.some(({ ids }) => ids.includes(id));
  if (!isListed) console.warn(`Update ${id} not found in valid updates list`);
  return isListed;
}
