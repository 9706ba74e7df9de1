import { type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import { useMemo, useState } from 'react';

import { Screen } from '@/components/ui/layout/Screen';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { NFTService } from '@/services/nft/NFTService';
import type { RouteParamList } from '@/navigation/routes';
import {
  countText,
  itemsText,
  nameOfCollection,
  ownersText,
} from '@/components/nft/collections/collectionTexts';
import { emptyCollection, NFTGallery } from '@/components/nft/gallery/NFTGallery';
import { ListTabs } from '@/components/ui/inputs/ListTabs';
import {
  COLLECTION_FAILED,
  OWN_NFTS_FAILED,
  useCollectionNfts,
  useOwnNfts,
} from '@/components/nft/useNftLists';

const PAGE_SIZE = 50;
const loadingText = 'Loading NFTs...';

/** A collection: the account's own NFTs of it, and all of them. */
export function CollectionDetailScreen() {
  const { collection } = useRoute<RouteProp<RouteParamList, 'CollectionDetail'>>().params;
  const { contractId, totalSupply } = collection;
  const navigation = useNavigation();
  const [tab, setTab] = useState<'own' | 'all'>('own');
  const all = useCollectionNfts(contractId, PAGE_SIZE);
  const own = useOwnNfts();
  const ownInCollection = useMemo(
    () => own.items?.filter((nft) => nft.contractId === contractId),
    [own.items, contractId],
  );
  const owned = useMemo(() => NFTService.createOwnershipMap(own.items ?? []), [own.items]);

  return (
    <Screen>
      <UniversalHeader
        title={nameOfCollection(collection)}
        subtitle={`${itemsText(collection)} • ${ownersText(collection)}`}
        showBackButton
        showAccountSelector={false}
        onBackPress={() => navigation.goBack()}
      />
      <ListTabs
        tabs={[
          {
            id: 'own',
            label: ownInCollection
              ? `My NFTs (${countText(ownInCollection.length)}${own.hasMore ? '+' : ''})`
              : 'My NFTs',
          },
          { id: 'all', label: `All NFTs (${countText(totalSupply)})` },
        ]}
        selected={tab}
        onSelect={setTab}
      />
      {tab === 'own' ? (
        <NFTGallery
          key="own"
          list={{ ...own, items: ownInCollection }}
          onRefresh={own.refresh}
          loadingText={loadingText}
          failureText={OWN_NFTS_FAILED}
          empty={{
            icon: 'images-outline',
            title: 'No NFTs Owned',
            text: "You don't own any NFTs from this collection yet",
          }}
        />
      ) : (
        <NFTGallery
          key="all"
          list={all}
          onRefresh={() => {
            void own.reload();
            void all.refresh();
          }}
          loadingText={loadingText}
          failureText={COLLECTION_FAILED}
          empty={emptyCollection}
          showOwnedBadge
          ownershipMap={owned}
        />
      )}
    </Screen>
  );
}
