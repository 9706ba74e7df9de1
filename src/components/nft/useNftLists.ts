import { useVisibility } from '@/components/hooks/useVisibility';
import { showDialog } from '@/platform/dialogs/dialogs';
import { NetworkId } from '@/services/network/networks';
import { NFTService } from '@/services/nft/NFTService';
import type { NFTToken, NFTTokenPage } from '@/services/nft/types';
import { useActiveAccount } from '@/stores/walletStore';
import { type Page, type Pages, usePages } from './usePages';

export type NftList = Pages<NFTToken>;

export const keyOfNft = ({ contractId, tokenId }: NFTToken): string => `${contractId}-${tokenId}`;

const toPage = ({ tokens, nextToken }: NFTTokenPage): Page<NFTToken> => ({
  items: tokens.map((token) => ({ ...token, networkId: NetworkId.ZUN_MAINNET })),
  nextToken,
});

function useFailureDialog(message: string): () => void {
  const { isFocused } = useVisibility();
  return () => {
    if (isFocused) showDialog('Error', message);
  };
}

export const OWN_FAILURE = 'Failed to load your NFTs. Please try again.';
export const COLLECTION_FAILURE = 'Failed to load collection tokens. Please try again.';

/** What the active account has. */
export function useOwnNfts(failure = OWN_FAILURE): NftList {
  const address = useActiveAccount()?.address;
  return usePages({
    key: address,
    read: async () => ({ items: toPage(await NFTService.fetchUserNFTs(address!)).items }),
    idOf: keyOfNft,
    onFailure: useFailureDialog(failure),
  });
}

/** A collection's tokens, whoever has them. Without a collection there are none. */
export function useCollectionNfts(contractId: number | undefined, limit: number): NftList {
  return usePages({
    key: contractId?.toString(),
    read: async (nextToken) =>
      toPage(await NFTService.fetchTokensByCollection(contractId!, { limit, nextToken })),
    idOf: keyOfNft,
    onFailure: useFailureDialog(COLLECTION_FAILURE),
  });
}
