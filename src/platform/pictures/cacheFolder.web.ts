import type { CacheFolder } from '@/platform/types';

/** A browser has no files for us, and keeps what it downloads by itself. */
export function openCacheFolder(_name: string): CacheFolder | null {
  return null;
}
