import { normalizeAssetImageUrl } from '@/services/network/tokens/assetImages';
import { IlumoService } from '@/services/network/names/ilumo';
import { AvatarCacheService } from './AvatarCacheService';

interface Lookup {
  address: string;
  fullSize: boolean;
}

// By address, so that all avatars of an address share one lookup. Kept while the app runs.
const locations = new Map<string, string | null>();
const listeners = new Map<string, Set<() => void>>();
const inFlight = new Set<string>();
let pending: Lookup[] = [];

/** The URL or local path of an address's picture. Null when there is none or `lookUpAvatar` hasn't finished. */
export function getAvatarLocation(address: string): string | null {
  return locations.get(address) ?? null;
}

/** Calls the listener after each lookup for the address. Returns the function that removes the listener. */
export function onAvatarFound(address: string, listener: () => void): () => void {
  const others = listeners.get(address) ?? new Set();
  listeners.set(address, others.add(listener));
  return () => {
    others.delete(listener);
    if (others.size === 0) listeners.delete(address);
  };
}

/** Looks up the picture in the name service. Lookups that start at the same moment share one request. */
export function lookUpAvatar(address: string, fullSize: boolean): void {
  if (inFlight.has(address)) return;
  inFlight.add(address);
  pending.push({ address, fullSize });
  if (pending.length === 1) queueMicrotask(runPendingLookups);
}

async function runPendingLookups(): Promise<void> {
  const lookups = pending;
  pending = [];
  // Fills the service's cache with one request, so that the single lookups need none
  await IlumoService.getInstance().getNames(lookups.map(({ address }) => address));
  lookups.forEach(runLookup);
}

async function runLookup({ address, fullSize }: Lookup): Promise<void> {
  const location = await findPicture(address, fullSize).catch((error) => {
    console.error('Failed to load Ilumo avatar:', error);
    return null;
  });
  locations.set(address, location);
  inFlight.delete(address);
  listeners.get(address)?.forEach((listener) => listener());
}

async function findPicture(address: string, fullSize: boolean): Promise<string | null> {
  const avatar = await IlumoService.getInstance().getAvatarUrl(address, fullSize);
  const url = normalizeAssetImageUrl(avatar);
  if (!url) return null;
  const cache = AvatarCacheService.getInstance();
  const copy = await cache.getCachedAvatar(url);
  if (!copy) void cache.cacheAvatar(url);
  return copy ?? url;
}
