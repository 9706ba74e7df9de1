const CACHE_TTL_MS = 60_000;

interface CachedKey {
  key: Uint8Array;
  timestamp: number;
}

/** Copies of released keys, each served for less than a minute and wiped when it is dropped. */
export class ReleasedKeys {
  private readonly entries = new Map<string, CachedKey>();

  /** A copy that belongs to the caller. */
  get(cacheKey: string): Uint8Array | undefined {
    this.cleanupExpiredCacheEntries();
    return this.entries.get(cacheKey)?.key.slice();
  }

  /** Keeps a copy of its own. */
  set(cacheKey: string, key: Uint8Array): void {
    this.drop(cacheKey);
    this.entries.set(cacheKey, { key: key.slice(), timestamp: Date.now() });
    // Perhaps nobody asks again, and the app never locks
    const sweep = setTimeout(() => this.cleanupExpiredCacheEntries(), CACHE_TTL_MS);
    if (typeof sweep === 'object') sweep.unref(); // Node would wait for it at the end of its tests
  }

  clear(): void {
    for (const cacheKey of [...this.entries.keys()]) this.drop(cacheKey);
  }

  private cleanupExpiredCacheEntries(): void {
    const now = Date.now();
    for (const [cacheKey, { timestamp }] of [...this.entries]) {
      // A clock that was set back must not make a key last longer
      if (now < timestamp || now - timestamp >= CACHE_TTL_MS) this.drop(cacheKey);
    }
  }

  drop(cacheKey: string): void {
    this.entries.get(cacheKey)?.key.fill(0);
    this.entries.delete(cacheKey);
  }
}
