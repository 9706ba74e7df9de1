/*
 * A class with the public methods of the mapping service in the tokens folder. Each of them fails
 * with the same error: the async ones reject, the others throw.
 */
import type { NetworkId } from './networks';
import type { TokenMapping } from './types';

export class TokenMappingService {
  static getInstance(): TokenMappingService {
    throw new Error('Not built yet');
  }

  async getTokenMappings(forceRefresh = false): Promise<TokenMapping[]> {
    throw new Error('Not built yet');
  }

  getMappingForToken(assetId: number, networkId: NetworkId): TokenMapping | undefined {
    throw new Error('Not built yet');
  }

  getCachedMappings(): TokenMapping[] {
    throw new Error('Not built yet');
  }

  async clearCache(): Promise<void> {
    throw new Error('Not built yet');
  }
}
