import { LodanApiService } from '@/services/network/api/lodan';
import type { GetWallet, SetWallet, TokenMetadataActions } from '@/stores/wallet/types';

/** Name, symbol and decimals of the ARC-200 tokens that histories mention. */
export function tokenMetadataActions(set: SetWallet, get: GetWallet): TokenMetadataActions {
  const settle = (pending: ReadonlySet<number>, asked: number[]) =>
    new Set([...pending].filter((id) => !asked.includes(id)));

  return {
    loadTokenMetadata: async (contractIds) => {
      const { tokenMetadataCache, pendingTokenRequests } = get();
      const wanted = [...new Set(contractIds)].filter(
        (id) => !tokenMetadataCache[id] && !pendingTokenRequests.has(id),
      );
      if (wanted.length === 0) return;
      set({ pendingTokenRequests: new Set([...pendingTokenRequests, ...wanted]) });
      try {
        const { tokens } = await LodanApiService.getInstance().getArc200TokensMetadata(wanted);
        set((state) => ({
          tokenMetadataCache: {
            ...state.tokenMetadataCache,
            ...Object.fromEntries(tokens.map((token) => [token.contractId, token])),
          },
          pendingTokenRequests: settle(state.pendingTokenRequests, wanted),
        }));
      } catch (error) {
        console.error('Failed to load token metadata:', error);
        set((state) => ({ pendingTokenRequests: settle(state.pendingTokenRequests, wanted) }));
      }
    },
    getTokenMetadata: (contractId) => get().tokenMetadataCache[contractId] ?? null,
  };
}
