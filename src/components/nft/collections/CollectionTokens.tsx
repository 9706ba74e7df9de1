import { useMemo } from 'react';

import { NFTService } from '@/services/nft/NFTService';
import type { NFTCollection } from '@/services/nft/types';
import { CollectionHeader } from './CollectionHeader';
import { emptyCollection, NFTGallery, type NftPicker } from '@/components/nft/gallery/NFTGallery';
import { COLLECTION_FAILURE, type NftList } from '@/components/nft/useNftLists';

export const TOKENS_PER_PAGE = 20;

interface CollectionTokensProps {
  collection: NFTCollection;
  list: NftList;
  picker?: NftPicker;
  /** The account's own, which are marked. */
  own: NftList;
  onBack: () => void;
}

/** A collection in the place of the list that it was chosen from. */
export function CollectionTokens({ collection, list, picker, own, onBack }: CollectionTokensProps) {
  const owned = useMemo(() => NFTService.createOwnershipMap(own.items ?? []), [own.items]);
  return (
    <>
      <CollectionHeader collection={collection} onBack={onBack} />
      <NFTGallery
        list={list}
        picker={picker}
        onRefresh={() => {
          void own.reload();
          void list.refresh();
        }}
        loadingText="Loading tokens..."
        failureText={COLLECTION_FAILURE}
        empty={emptyCollection}
        showOwnedBadge
        ownershipMap={owned}
      />
    </>
  );
}
