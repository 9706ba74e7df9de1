/*
 * Shows one collection's tokens in the gallery under a header that leads back, and badges those
 * the account owns. The tokens are loaded here by contract id, while the own list comes from the
 * parent, which decides when it is first loaded.
 */
import { useMemo } from 'react';

import { NFTService } from '@/services/nft/NFTService';
import type { NFTCollection } from '@/services/nft/types';
import { CollectionHeader } from './CollectionHeader';
import { emptyCollection, NFTGallery } from '@/screens/nft/gallery/NFTGallery';
import { COLLECTION_FAILURE, type NftList, useCollectionNfts } from '@/screens/nft/useNftLists';

interface CollectionTokensProps {
  collection: NFTCollection;
  /** The account's own, which are marked. */
  own: NftList;
  onBack: () => void;
}

/** A collection in the place of the list that it was chosen from. */
export function CollectionTokens({ collection, own, onBack }: CollectionTokensProps) {
  const list = useCollectionNfts(collection.contractId, 20);
  // The map is rebuilt only when the own items change. Until they have loaded it is built from an
  // empty list.
  const owned = useMemo(() => NFTService.createOwnershipMap(own.items ?? []), [own.items]);
  return (
    <>
      <CollectionHeader collection={collection} onBack={onBack} />
      <NFTGallery
        list={list}
        onRefresh={() => {
          // Both lists are renewed, since the badges depend on the own one. Neither call waits for
          // the other.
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
