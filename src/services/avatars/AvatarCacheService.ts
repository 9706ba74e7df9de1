import { md5 } from '@noble/hashes/legacy.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';

import { generalStorage } from '@/platform/storage/generalStorage';
import { openCacheFolder } from '@/platform/pictures/cacheFolder';
import { downloadPicture } from '@/platform/pictures/downloadPicture';
import type { CacheFolder } from '@/platform/types';

interface AvatarCacheEntry {
  localUri: string;
  originalUrl: string;
  /** Milliseconds since the epoch, like `expiresAt`. */
  timestamp: number;
  expiresAt: number;
}

/** Caches avatars as files for one day. No method rejects: failures are logged. */
export class AvatarCacheService {
  private static instance?: AvatarCacheService;
  static readonly CACHE_DURATION = 86_400_000;
  static readonly STORAGE_KEY = 'avatar_cache_index';

  private cache = new Map<string, AvatarCacheEntry>();
  private folder: CacheFolder | null = null;
  private initialized?: Promise<void>;

  static getInstance(): AvatarCacheService {
    return (AvatarCacheService.instance ??= new AvatarCacheService());
  }

  initialize(): Promise<void> {
    return (this.initialized ??= this.open());
  }

  /** The path of a cached file, or null when there is none or it has expired. */
  getCachedAvatar(url: string): Promise<string | null> {
    return this.attempt('Failed to get cached avatar:', null, async () => {
      await this.initialize();
      const entry = this.cache.get(keyOf(url));
      if (!entry || !this.folder) return null;
      const location = Date.now() <= entry.expiresAt && this.folder.locationOf(fileNameOf(entry));
      if (location) return location;
      await this.removeCachedAvatar(url);
      return null;
    });
  }

  /** The path of a cached file. Downloads it if necessary, and returns null when that fails. */
  cacheAvatar(url: string): Promise<string | null> {
    return this.attempt(`Failed to cache avatar: ${url}`, null, async () => {
      const cached = await this.getCachedAvatar(url);
      if (cached || !url || !this.folder) return cached;
      const response = await downloadPicture(url);
      if (!response.ok) {
        console.warn('[AvatarCache] Failed to download avatar', url, response.status);
        return null;
      }
      const fileName = `${keyOf(url)}.${extensionOf(url)}`;
      const localUri = await this.folder.write(fileName, response.bytes);
      const timestamp = Date.now();
      const expiresAt = timestamp + AvatarCacheService.CACHE_DURATION;
      this.cache.set(keyOf(url), { localUri, originalUrl: url, timestamp, expiresAt });
      await this.saveIndex();
      return localUri;
    });
  }

  removeCachedAvatar(url: string): Promise<void> {
    return this.attempt('Failed to remove cached avatar:', undefined, async () => {
      if (this.drop(keyOf(url))) await this.saveIndex();
    });
  }

  clearCache(): Promise<void> {
    return this.attempt('Failed to clear cache:', undefined, async () => {
      await this.initialize();
      this.folder?.clear();
      this.cache.clear();
      await generalStorage.removeItem(AvatarCacheService.STORAGE_KEY);
    });
  }

  getCacheStats(): { size: number; entries: number } {
    return { size: this.cache.size, entries: this.cache.size };
  }

  private open(): Promise<void> {
    return this.attempt('Failed to initialize:', undefined, async () => {
      this.folder = openCacheFolder('avatars');
      if (!this.folder) return;
      await this.loadIndex();
      const expired = [...this.cache].filter(([, { expiresAt }]) => expiresAt < Date.now());
      for (const [key] of expired) this.drop(key);
      if (expired.length > 0) await this.saveIndex();
    });
  }

  private loadIndex(): Promise<void> {
    return this.attempt('Failed to load cache index:', undefined, async () => {
      const text = await generalStorage.getItem(AvatarCacheService.STORAGE_KEY);
      const stored = Object.entries<AvatarCacheEntry>(JSON.parse(text ?? '{}'));
      this.cache = new Map(stored.filter(([, entry]) => typeof entry?.localUri === 'string'));
    });
  }

  private saveIndex(): Promise<void> {
    const index = JSON.stringify(Object.fromEntries(this.cache));
    return this.attempt('Failed to save cache index:', undefined, () =>
      generalStorage.setItem(AvatarCacheService.STORAGE_KEY, index),
    );
  }

  /** Returns whether there was such an entry. It is removed even if its file can't be deleted. */
  private drop(key: string): boolean {
    const entry = this.cache.get(key);
    if (!entry) return false;
    try {
      this.folder?.remove(fileNameOf(entry));
    } catch (error) {
      console.warn('[AvatarCache] Failed to delete cached file:', entry.localUri, error);
    }
    return this.cache.delete(key);
  }

  private async attempt<T>(failure: string, fallback: T, work: () => Promise<T>): Promise<T> {
    try {
      return await work();
    } catch (error) {
      console.error(`[AvatarCache] ${failure}`, error);
      return fallback;
    }
  }
}

function keyOf(url: string): string {
  return bytesToHex(md5(utf8ToBytes(url)));
}

function extensionOf(url: string): string {
  const [extension = ''] = url.slice(url.lastIndexOf('.') + 1).split('?');
  return /^[a-z0-9]+$/i.test(extension) ? extension : 'jpg';
}

/** Only the file name of a stored path is valid for good, as an app update can move the folder. */
function fileNameOf({ localUri }: AvatarCacheEntry): string {
  return localUri.split('/').pop() ?? '';
}
