import { normalizeAssetImageUrl } from '@/services/network/tokens/assetImages';
import { IlumoService } from '@/services/network/names/ilumo';
import { AvatarCacheService } from './AvatarCacheService';

interface Lookup {
  address: string;
  fullSize: boolean;
}

// Shared by all avatars of an address, for as long as the app runs
const locations = new Map<string, string | null>();
const listeners = new Map<string, Set<() => void>>();
const inFlight = new Set<string>();
let pending: Lookup[] = [];

/** Where the picture found for an address is; null when it has none, or none was looked for. */
export function getAvatarLocation(address: string): string | null {
  return locations.get(address) ?? null;
}

/** Tells when the picture of an address has been looked up. Gives the function that stops it. */
export function onAvatarFound(address: string, listener: () => void): () => void {
  const others = listeners.get(address) ?? new Set();
  listeners.set(address, others.add(listener));
  return () => {
    others.delete(listener);
    if (others.size === 0) listeners.delete(address);
  };
}

/** Looks for a picture in the name service: once per address, and for a whole list in one request. */
export function lookUpAvatar(address: string, fullSize: boolean): void {
  if (inFlight.has(address)) return;
  inFlight.add(address);
  pending.push({ address, fullSize });
  if (pending.length === 1) queueMicrotask(runPendingLookups);
}

async function runPendingLookups(): Promise<void> {
  const questions = pending;
  pending = [];
  // The service remembers the names, so that the single questions need no request of their own
  await IlumoService.getInstance().getNames(questions.map(({ address }) => address));
  questions.forEach(runLookup);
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
