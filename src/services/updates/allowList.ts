import { endpoints } from '@/platform/environment';
import { fetchText } from '@/platform/http/fetchText';
import { appStorage } from '@/platform/storage/appStorage';
import { parseJson } from '@/utils/json/parseJson';

/** What the product's site says may be installed: a second key beside the update's signature. */
export interface UpdateAllowList {
  validUpdates: { ids: string[] }[];
  revokedUpdates?: string[];
}

interface Freshness {
  /** Asks the site even if it was asked a moment ago. */
  skipCache?: boolean;
}

const CACHE = '@update/validationCache';
const FRESH_FOR = 300_000;
const TIME_LIMIT = 15_000;

/** Lists only: a text "includes" every part of itself. */
function isAllowList(value: unknown): value is UpdateAllowList {
  const { validUpdates, revokedUpdates } = (value ?? {}) as Partial<UpdateAllowList>;
  return (
    Array.isArray(validUpdates) &&
    validUpdates.every((record) => Array.isArray(record?.ids)) &&
    Array.isArray(revokedUpdates ?? [])
  );
}

async function readCache(): Promise<UpdateAllowList | undefined> {
  const stored = await appStorage.getItem(CACHE);
  return parseJson(stored, ({ data, timestamp }: { data: unknown; timestamp: number }) => {
    const age = Date.now() - timestamp;
    return age >= 0 && age < FRESH_FOR && isAllowList(data) ? data : undefined;
  });
}

/** The list as it is published, or nothing when it can't be had. */
export async function fetchValidUpdates({ skipCache }: Freshness = {}): Promise<
  UpdateAllowList | undefined
> {
  try {
    const cached = skipCache ? undefined : await readCache();
    if (cached) return cached;
    const { ok, status, text } = await fetchText({
      url: `${endpoints.website}/valid_app_updates.json`,
      headers: { 'Cache-Control': 'no-cache' },
      timeout: TIME_LIMIT,
    });
    if (!ok) {
      console.warn(`Failed to fetch valid updates: ${status}`);
      return undefined;
    }
    const data = JSON.parse(text) as UpdateAllowList;
    await appStorage.setItem(CACHE, JSON.stringify({ data, timestamp: Date.now() }));
    return data;
  } catch (error) {
    console.warn('Failed to fetch valid updates:', error);
    return undefined;
  }
}

/** Whether the update is listed and not revoked; undefined without a list. Fails on a malformed one. */
export async function validateUpdate(
  id: string,
  freshness?: Freshness,
): Promise<boolean | undefined> {
  const list = await fetchValidUpdates(freshness);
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
