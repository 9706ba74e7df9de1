import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { CollectionBrowser } from '@/components/nft/collections/CollectionBrowser';
import { CollectionTokens, TOKENS_PER_PAGE } from '@/components/nft/collections/CollectionTokens';
import { NFTGallery, type NftPicker } from '@/components/nft/gallery/NFTGallery';
import { type NftList, useCollectionNfts, useOwnNfts } from '@/components/nft/useNftLists';
import { useNftTheme } from '@/components/nft/useNftTheme';
import { ListTabs } from '@/components/ui/inputs/ListTabs';
import { Sheet } from '@/components/ui/overlays/Sheet';
import { SheetHeader } from '@/components/ui/overlays/SheetHeader';
import { NFTService } from '@/services/nft/NFTService';
import type { NFTCollection } from '@/services/nft/types';

const tabs = [
  { id: 'my-nfts', label: 'My NFTs' },
  { id: 'browse-collections', label: 'Browse Collections' },
] as const;

const snapPoints = ['95%'];
const OWN_FAILURE = 'Failed to load NFTs. Please try again.';

/** Selects the NFT for the theme. When it is opened again, it shows the same tab and collection as before. */
export function NFTThemeSelector({ visible, onClose }: { visible: boolean; onClose: () => void }) {
  const [tab, setTab] = useState<(typeof tabs)[number]['id']>('my-nfts');
  const [collection, setCollection] = useState<NFTCollection>();
  const tokens = useCollectionNfts(collection?.contractId, TOKENS_PER_PAGE);
  const picker = useNftTheme({ isPicker: true });
  const closeCollection = () => setCollection(undefined);
  return (
    <Sheet
      isVisible={visible}
      onClose={onClose}
      snapPoints={snapPoints}
      enableDynamicSizing={false}
      // The lists are shared with the NFTs tab and don't support dragging the sheet by its content
      enableContentPanningGesture={false}
    >
      <View style={styles.fill}>
        <SheetHeader title="NFT Theme" onClose={onClose} />
        <ListTabs
          tabs={tabs}
          selected={tab}
          onSelect={(chosen) => {
            if (chosen !== tab) closeCollection();
            setTab(chosen);
          }}
        />
        {tab === 'my-nfts' ? (
          <OwnNfts picker={picker} />
        ) : collection ? (
          <Tokens collection={collection} list={tokens} picker={picker} onBack={closeCollection} />
        ) : (
          <CollectionBrowser onCollectionPress={setCollection} />
        )}
      </View>
    </Sheet>
  );
}

// These are components of their own, so that the account's NFTs are loaded only while the sheet shows them

function OwnNfts({ picker }: { picker: NftPicker }) {
  const own = useOwnNfts(OWN_FAILURE);
  return (
    <NFTGallery
      list={{ ...own, items: own.items?.filter((nft) => NFTService.hasValidImage(nft)) }}
      picker={picker}
      onRefresh={own.refresh}
      loadingText="Loading NFTs..."
      failureText={OWN_FAILURE}
      empty={{ icon: 'images-outline', text: 'No NFTs with images found' }}
    />
  );
}

function Tokens(props: {
  collection: NFTCollection;
  list: NftList;
  picker: NftPicker;
  onBack: () => void;
}) {
  return <CollectionTokens {...props} own={useOwnNfts()} />;
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
