/*
 * Puts the header of a collection above a gallery of its tokens and marks those that the account
 * owns. The parent supplies two lists: `list` fills the grid, while `own` serves only for the
 * badges.
 */
import { useMemo } from 'react';

import { NFTService } from '@/services/nft/NFTService';
import type { NFTCollection } from '@/services/nft/types';
import { CollectionHeader } from './CollectionHeader';
import { emptyCollection, NFTGallery, type NftPicker } from '@/components/nft/gallery/NFTGallery';
import { COLLECTION_FAILED, type NftList } from '@/components/nft/useNftLists';

export const TOKENS_PER_PAGE = 20;

interface CollectionTokensProps {
  collection: NFTCollection;
  list: NftList;
  picker?: NftPicker;
  /** The account's own NFTs, which get a badge. */
  own: NftList;
  onBack: () => void;
}

/** The tokens of a collection, shown in place of the list of collections. */
export function CollectionTokens({ collection, list, picker, own, onBack }: CollectionTokensProps) {
  // Until the account's NFTs are loaded this is built from an empty array, so the tokens appear
  // without badges at first.
  const owned = useMemo(() => NFTService.createOwnershipMap(own.items ?? []), [own.items]);
  return (
    <>
      <CollectionHeader collection={collection} onBack={onBack} />
      <NFTGallery
        list={list}
        picker={picker}
        onRefresh={() => {
          // Both lists are read again, as a badge may be outdated too. The gallery's refresh
          // indicator follows `list` alone.
          void own.reload();
          void list.refresh();
        }}
        loadingText="Loading tokens..."
        failureText={COLLECTION_FAILED}
        empty={emptyCollection}
        showOwnedBadge
        ownershipMap={owned}
      />
    </>
  );
}
