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

const PAGES_AT_ONCE = 10;
/** In ms. After this time no other page is begun, as nothing is shown until then. */
const MAX_WAIT = 5_000;

/**
 * Reads several pages, as strangers can fill the first one with NFTs that they send. If one of the others fails, the list
 * can be continued from there.
 */
async function readOwnNfts(address: string, nextToken?: string): Promise<Page<NFTToken>> {
  const found = new Map<string, NFTToken>();
  const startedAt = Date.now();
  let limit: number | undefined;
  for (let count = 1; count <= PAGES_AT_ONCE; count++) {
    const page = await NFTService.fetchUserNFTs(address, { limit, nextToken }).catch((error) => {
      if (count === 1) throw error;
    });
    if (!page) break;
    limit = page.limit;
    for (const nft of toPage(page).items) found.set(keyOfNft(nft), nft);
    const isLast = !page.nextToken || page.nextToken === nextToken;
    nextToken = isLast ? undefined : page.nextToken;
    if (isLast || Date.now() - startedAt > MAX_WAIT) break;
  }
  return { items: [...found.values()], nextToken };
}

/** The NFTs of the active account. */
export function useOwnNfts(failureText = OWN_NFTS_FAILED): NftList {
  const address = useActiveAccount()?.address;
  return usePages({
    key: address,
    read: (nextToken) => readOwnNfts(address!, nextToken),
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
