import { LodanApiService } from '@/services/network/api/lodan';
import type { GetWallet, SetWallet, TokenMetadataActions } from '@/stores/wallet/types';

/** Loads the names, symbols and decimals of ARC-200 tokens in histories. */
export function tokenMetadataActions(set: SetWallet, get: GetWallet): TokenMetadataActions {
  const withoutRequested = (pending: ReadonlySet<number>, requested: number[]) =>
    new Set([...pending].filter((id) => !requested.includes(id)));

  return {
    loadTokenMetadata: async (contractIds) => {
      const { tokenMetadataCache, pendingTokenRequests } = get();
      const missing = [...new Set(contractIds)].filter(
        (id) => !tokenMetadataCache[id] && !pendingTokenRequests.has(id),
      );
      if (missing.length === 0) return;
      set({ pendingTokenRequests: new Set([...pendingTokenRequests, ...missing]) });
      try {
        const { tokens } = await LodanApiService.getInstance().getArc200TokensMetadata(missing);
        set((state) => ({
          tokenMetadataCache: {
            ...state.tokenMetadataCache,
            ...Object.fromEntries(tokens.map((token) => [token.contractId, token])),
          },
          pendingTokenRequests: withoutRequested(state.pendingTokenRequests, missing),
        }));
      } catch (error) {
        console.error('Failed to load token metadata:', error);
        set((state) => ({
          pendingTokenRequests: withoutRequested(state.pendingTokenRequests, missing),
        }));
      }
    },
    getTokenMetadata: (contractId) => get().tokenMetadataCache[contractId] ?? null,
  };
}
