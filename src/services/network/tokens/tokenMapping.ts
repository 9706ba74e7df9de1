/*
 * Keeps the list of token twins in memory and in storage. A load tries memory, then storage, and
 * at last takes the built-in list and stores it. Lookups are synchronous and never wait: they use
 * whatever list is current, or the built-in one. Problems with the storage are logged and end in a
 * fallback, except in clearCache, which passes them on.
 */
import { generalStorage } from '@/platform/storage/generalStorage';
import { convertAramidMappingsToTokenMappings } from './bridgedTokens';
import type { NetworkId } from '@/services/network/networks';
import { TokenMappingCacheError } from './tokenMappingErrors';
import type { TokenMapping } from '@/services/network/types';

const LIST_KEY = '@zun_wallet_token_mappings';
const TIMESTAMP_KEY = '@zun_wallet_token_mappings_timestamp';
const VERSION_KEY = '@zun_wallet_token_mappings_version';
/** A new version discards the lists that earlier ones stored. */
const VERSION = '8';
/**
 * One day in milliseconds.
 */
const CACHE_DURATION = 86_400_000;

/** Finds out which tokens of the two networks are twins. */
export class TokenMappingService {
  private static instance?: TokenMappingService;

  private readonly builtIn = convertAramidMappingsToTokenMappings();
  /**
   * Undefined until a list is loaded, and again after clearCache.
   */
  private current?: TokenMapping[];
  /**
   * Set only while a refresh runs, so that simultaneous callers share it.
   */
  private loading?: Promise<TokenMapping[]>;

  static getInstance(): TokenMappingService {
    return (TokenMappingService.instance ??= new TokenMappingService());
  }

  /** Never rejects: the fallback is the built-in list. */
  async getTokenMappings(forceRefresh = false): Promise<TokenMapping[]> {
    if (!forceRefresh) {
      if (this.current) return this.current;
      const cached = await this.loadFromCache();
      if (cached) return (this.current = cached);
    }
    // Cleared on success and on failure, or later refreshes would get the old result forever.
    this.loading ??= this.fetchAndCacheMappings().finally(() => (this.loading = undefined));
    return this.loading;
  }

  /** The first mapping with the token. Uses the built-in list until one is loaded. */
  getMappingForToken(assetId: number, networkId: NetworkId): TokenMapping | undefined {
    return this.getCachedMappings().find(({ tokens }) =>
      tokens.some((token) => token.assetId === assetId && token.networkId === networkId),
    );
  }

  getCachedMappings(): TokenMapping[] {
    return this.current ?? this.builtIn;
  }

  async clearCache(): Promise<void> {
    try {
      // The storage goes first. If that fails, the list in memory stays as it was.
      await generalStorage.multiRemove([LIST_KEY, TIMESTAMP_KEY, VERSION_KEY]);
    } catch (error) {
      console.error('[TokenMappingService] Failed to clear cache:', error);
      throw new TokenMappingCacheError('Failed to clear cache', { cause: error });
    }
    this.current = undefined;
    console.log('[TokenMappingService] Cache cleared');
  }

  private async fetchAndCacheMappings(): Promise<TokenMapping[]> {
    // Set before the first await, so lookups during the write already use this list.
    let mappings = (this.current = this.builtIn);
    try {
      await this.saveToCache(mappings);
    } catch (error) {
      console.error('[TokenMappingService] Failed to fetch mappings:', error);
      // The write failed, but an earlier list may still be stored and valid.
      const cached = await this.loadFromCache();
      console.log(
        cached
          ? '[TokenMappingService] Using cached data as fallback'
          : '[TokenMappingService] Using converted mappings as ultimate fallback',
      );
      mappings = cached ?? this.builtIn;
    }
    // Set again because the fallback may be another list, and because loadFromCache may have
    // emptied the memory through clearCache.
    return (this.current = mappings);
  }

  private async loadFromCache(): Promise<TokenMapping[] | undefined> {
    try {
      const entries = await generalStorage.multiGet([VERSION_KEY, TIMESTAMP_KEY, LIST_KEY]);
      // Relies on the entries coming back in the order of the requested keys.
      const [version, timestamp, list] = entries.map(([, value]) => value);
      // Also true on the first start, when no version is stored.
      if (version !== VERSION) {
        console.log(
          `[TokenMappingService] Cache version mismatch (cached: ${version}, current: ${VERSION}), invalidating cache`,
        );
        // If clearing fails, the catch below turns that into undefined as well.
        await this.clearCache();
        return undefined;
      }
      if (!timestamp || !list) return undefined;
      // A list that is exactly one day old is still used.
      if (Date.now() - Number.parseInt(timestamp, 10) > CACHE_DURATION) {
        console.log('[TokenMappingService] Cache expired');
        return undefined;
      }
      const mappings: unknown = JSON.parse(list);
      // Other JSON than an array counts as no list. Text that is no JSON throws and ends in the
      // catch.
      return Array.isArray(mappings) ? mappings : undefined;
    } catch (error) {
      console.error('[TokenMappingService] Failed to load cache:', error);
      return undefined;
    }
  }

  private async saveToCache(mappings: TokenMapping[]): Promise<void> {
    try {
      // Written in one call because a list is accepted only together with its version and time.
      await generalStorage.multiSet([
        [LIST_KEY, JSON.stringify(mappings)],
        [TIMESTAMP_KEY, String(Date.now())],
        [VERSION_KEY, VERSION],
      ]);
    } catch (error) {
      console.error('[TokenMappingService] Failed to save cache:', error);
      // Caught by fetchAndCacheMappings, which then looks for a stored list.
      throw new TokenMappingCacheError('Failed to save mappings to cache', { cause: error });
    }
  }
}
