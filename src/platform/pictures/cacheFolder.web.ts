import type { CacheFolder } from '@/platform/types';

/** Browsers have no such folder, and cache downloads by themselves. */
export function openCacheFolder(_name: string): CacheFolder | null {
  return null;
}
