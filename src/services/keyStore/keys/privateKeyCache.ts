const CACHE_TTL_MS = 60_000;

interface CachedKey {
  key: Uint8Array;
  timestamp: number;
}

/** Caches decrypted keys for less than a minute, and wipes them when they are deleted. */
export class PrivateKeyCache {
  private readonly entries = new Map<string, CachedKey>();

  /** Returns a copy, which the caller must wipe. */
  get(cacheKey: string): Uint8Array | undefined {
    this.cleanupExpiredCacheEntries();
    return this.entries.get(cacheKey)?.key.slice();
  }

  /** Stores a copy. */
  set(cacheKey: string, key: Uint8Array): void {
    this.delete(cacheKey);
    this.entries.set(cacheKey, { key: key.slice(), timestamp: Date.now() });
    // Without this, a key would stay in memory if the cache isn't used again
    const timer = setTimeout(() => this.cleanupExpiredCacheEntries(), CACHE_TTL_MS);
    if (typeof timer === 'object') timer.unref(); // in tests, Node would wait for the timer before it exits
  }

  clear(): void {
    for (const cacheKey of [...this.entries.keys()]) this.delete(cacheKey);
  }

  private cleanupExpiredCacheEntries(): void {
    const now = Date.now();
    for (const [cacheKey, { timestamp }] of [...this.entries]) {
      // If the clock was set back, the age is unknown
      if (now < timestamp || now - timestamp >= CACHE_TTL_MS) this.delete(cacheKey);
    }
  }

  delete(cacheKey: string): void {
    this.entries.get(cacheKey)?.key.fill(0);
    this.entries.delete(cacheKey);
  }
}
