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

export const OWN_NFTS_FAILED = 'Failed to load your NFTs. Please try again.';
export const COLLECTION_FAILED = 'Failed to load collection tokens. Please try again.';

/** The NFTs of the active account. */
export function useOwnNfts(failureText = OWN_NFTS_FAILED): NftList {
  const address = useActiveAccount()?.address;
  return usePages({
    key: address,
    read: async () => ({ items: toPage(await NFTService.fetchUserNFTs(address!)).items }),
    idOf: keyOfNft,
    onFailure: useFailureDialog(failureText),
  });
}

/** All tokens of a collection, whoever owns them. Empty if `contractId` is undefined. */
export function useCollectionNfts(contractId: number | undefined, limit: number): NftList {
  return usePages({
    key: contractId?.toString(),
    read: async (nextToken) =>
      toPage(await NFTService.fetchTokensByCollection(contractId!, { limit, nextToken })),
    idOf: keyOfNft,
    onFailure: useFailureDialog(COLLECTION_FAILED),
  });
}
