/*
 * Lays out NFTs in a `FlatList` with a fixed number of columns and leaves loading, failures and
 * navigation to its parent. For each NFT it turns the shared sets and keys into plain booleans, so
 * a change to one of them renders only the tiles concerned, as `NFTTile` is memoized. Presses and
 * picture errors travel from the tile through stable callbacks to the parent's functions.
 */
import { type ReactElement } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';

import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { useStableCallback } from '@/components/hooks/useStableCallback';
import { NFTService } from '@/services/nft/NFTService';
import type { NFTToken } from '@/services/nft/types';
import { useAuth } from '@/stores/auth/AuthProvider';
import { NFTTile } from './NFTTile';
import { COLUMNS, gap, useGridSize } from '@/components/nft/useGridSize';
import { keyOfNft } from '@/components/nft/useNftLists';

export interface NFTGridViewProps {
  nfts: readonly NFTToken[];
  onNFTPress: (nft: NFTToken) => void;
  onNFTLongPress?: (nft: NFTToken) => void;
  refreshing?: boolean;
  /** If missing, there is no pull-to-refresh. */
  onRefresh?: () => void;
  onEndReached?: () => void;
  /** Shown if there are no NFTs. */
  empty?: ReactElement;
  footer?: ReactElement;
  /** "<contract id>:<token id>", as in `imageErrors`. */
  processingNFTKey?: string;
  imageErrors?: ReadonlySet<string>;
  onImageError?: (contractId: number, tokenId: string) => void;
  showOwnedBadge?: boolean;
  /** "<contract id>-<token id>" of the account's own NFTs. */
  ownershipMap?: ReadonlySet<string>;
}

const none: ReadonlySet<string> = new Set();

/** A grid of NFTs that renders only those near the visible part. */
export function NFTGridView({
  nfts,
  onNFTPress,
  onNFTLongPress,
  refreshing = false,
  onRefresh,
  onEndReached,
  empty,
  footer,
  processingNFTKey,
  imageErrors = none,
  onImageError,
  showOwnedBadge = false,
  ownershipMap = none,
}: NFTGridViewProps) {
  const { updateActivity } = useAuth();
  const { tileWidth } = useGridSize();
  // The parent may pass new functions at each render, as `NFTGallery` does with its inline ones.
  // Handing those on directly would make every visible tile render again.
  const press = useStableCallback(onNFTPress);
  // This wrapper exists even if `onNFTLongPress` is missing. That is why the tile gets it only
  // when the prop is set: the tile offers its long-press hint whenever it has a handler.
  const longPress = useStableCallback(onNFTLongPress);
  const imageError = useStableCallback(onImageError);
  return (
    <FlatList
      data={nfts}
      numColumns={COLUMNS}
      keyExtractor={keyOfNft}
      renderItem={({ item }) => {
        // Two forms of key are in use. For token 12 of contract 7, `imageErrors` and
        // `processingNFTKey` hold "7:12", while `ownershipMap` and `keyOfNft` use "7-12". Mixing
        // them up raises no error; the lookups just find nothing.
        const key = NFTService.getContractIdentifier(item);
        const { contractId, tokenId } = item;
        return (
          <NFTTile
            nft={item}
            width={tileWidth}
            hasImageFailed={imageErrors.has(key)}
            isProcessing={key === processingNFTKey}
            isOwned={showOwnedBadge && NFTService.isTokenOwned(contractId, tokenId, ownershipMap)}
            onPress={press}
            onLongPress={onNFTLongPress && longPress}
            onImageError={imageError}
          />
        );
      }}
      initialNumToRender={4}
      windowSize={5}
      columnWrapperStyle={styles.row}
      ListEmptyComponent={empty && <View style={styles.empty}>{empty}</View>}
      ListFooterComponent={footer}
      refreshing={refreshing}
      onRefresh={onRefresh}
      onEndReached={onEndReached}
      onEndReachedThreshold={0.5}
      onScrollBeginDrag={updateActivity}
      showsVerticalScrollIndicator={false}
      contentContainerStyle={[styles.content, { paddingBottom: useBottomPadding() }]}
    />
  );
}

/**
 * `flexGrow` stretches the content to the height of the list even if there are no tiles. Without
 * it, `empty` would have no spare height in which to center its notice.
 */
const styles = StyleSheet.create({
  content: { flexGrow: 1, paddingHorizontal: gap },
  row: { justifyContent: 'space-between', marginBottom: gap },
  empty: { flex: 1, justifyContent: 'center' },
});
