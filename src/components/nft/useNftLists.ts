import { useRef } from 'react';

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
/** The most rows that are asked for after a page was too large. */
const MAX_LIMIT = 100;

/**
 * Reads several pages, as strangers can fill the first one with NFTs that they send. If one of the others fails, the list
 * can be continued from there. Keeps the page size in `limit`, as each page that is too large costs a phone seconds.
 */
async function readOwnNfts(
  address: string,
  limit: { current?: number },
  nextToken?: string,
): Promise<Page<NFTToken>> {
  const found = new Map<string, NFTToken>();
  const startedAt = Date.now();
  for (let count = 1; count <= PAGES_AT_ONCE; count++) {
    const paging = { limit: limit.current, nextToken };
    const page = await NFTService.fetchUserNFTs(address, paging).catch((error) => {
      if (count === 1) throw error;
    });
    if (!page) break;
    limit.current = page.limit && Math.min(2 * page.limit, MAX_LIMIT); // those that follow may be smaller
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
  const limit = useRef<number>(undefined);
  return usePages({
    key: address,
    read: (nextToken) => readOwnNfts(address!, limit, nextToken),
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
