/*
 * Switches between the account's own NFTs and a collection browser, which gives way to the tokens
 * of a collection once one is chosen. Two pieces of state decide what is shown: the tab, and the
 * open collection, which is undefined while the browser is up. Both lists are held here rather
 * than in the tab contents, so the subtitle can describe the own list, and CollectionTokens can
 * receive it next to its own tokens.
 */
import { useState } from 'react';
import { Screen } from '@/components/ui/layout/Screen';

import { useVisibility } from '@/components/hooks/useVisibility';
import { useBackToClose } from '@/platform/input/backToClose';
import { getNetworkDisplayName, NetworkId } from '@/services/network/networks';
import type { NFTCollection } from '@/services/nft/types';
import { AccountHeader } from '@/components/shell/AccountHeader';
import { CollectionBrowser } from '@/components/nft/collections/CollectionBrowser';
import { CollectionTokens, TOKENS_PER_PAGE } from '@/components/nft/collections/CollectionTokens';
import { nameOfCollection } from '@/components/nft/collections/collectionTexts';
import { NFTGallery } from '@/components/nft/gallery/NFTGallery';
import { ListTabs } from '@/components/ui/inputs/ListTabs';
import {
  type NftList,
  OWN_NFTS_FAILED,
  useCollectionNfts,
  useOwnNfts,
} from '@/components/nft/useNftLists';

const tabs = [
  { id: 'own', label: 'My NFTs', icon: 'wallet-outline' },
  { id: 'collections', label: 'Collections', icon: 'grid-outline' },
] as const;

const LOADING_OWN = 'Loading your NFTs...';

type Tab = (typeof tabs)[number]['id'];

/** The first screen of the NFTs tab: the account's own NFTs, and a browser for all collections. */
export function NFTScreen() {
  const [tab, setTab] = useState<Tab>('own');
  const [collection, setCollection] = useState<NFTCollection>();
  const own = useOwnNfts();
  // Hooks must run on every render, so this one is also called with no collection open, and then
  // gets undefined as the id.
  const tokens = useCollectionNfts(collection?.contractId, TOKENS_PER_PAGE);
  const closeCollection = () => setCollection(undefined);
  // Back closes the collection only while this screen has the focus and a collection is open.
  // Otherwise this handler is inactive and back keeps its usual effect.
  useBackToClose(useVisibility().isFocused && collection !== undefined, closeCollection);

  const selectTab = (selected: Tab) => {
    // Pressing the current tab changes nothing, so a second press on Collections leaves an open
    // collection open.
    if (selected === tab) return;
    setTab(selected);
    closeCollection();
    // The own list outlives the tab switch, so it is reloaded on return to catch changes made
    // meanwhile.
    if (selected === 'own') void own.reload();
  };

  const subtitle =
    tab === 'own'
      ? describeOwn(own)
      : collection
        ? nameOfCollection(collection)
        : 'Browse Collections';

  return (
    <Screen>
      <AccountHeader
        title="NFTs"
        subtitle={subtitle}
        showBackButton={false}
        showAccountSelector={tab === 'own'}
      />
      <ListTabs tabs={tabs} selected={tab} onSelect={selectTab} />
      {tab === 'own' ? (
        <NFTGallery
          list={own}
          onRefresh={own.refresh}
          loadingText={LOADING_OWN}
          failureText={OWN_NFTS_FAILED}
          empty={{
            icon: 'images-outline',
            title: 'No NFTs Found',
            text: 'Your NFT collection will appear here when you have ARC-72 tokens',
          }}
        />
      ) : collection ? (
        <CollectionTokens
          collection={collection}
          list={tokens}
          own={own}
          onBack={closeCollection}
        />
      ) : (
        <CollectionBrowser onCollectionPress={setCollection} />
      )}
    </Screen>
  );
}

/**
 * The order of the checks matters: a failure wins even if items are present, and missing items
 * mean loading, while an empty array gives "0 NFTs". With 20 items and more to come the result is
 * "20+ NFTs".
 */
function describeOwn({ items, hasFailed, hasMore }: NftList): string {
  if (hasFailed) return getNetworkDisplayName(NetworkId.ZUN_MAINNET);
  if (!items) return LOADING_OWN;
  if (hasMore) return `${items.length}+ NFTs`;
  return items.length === 1 ? '1 NFT' : `${items.length} NFTs`;
}
