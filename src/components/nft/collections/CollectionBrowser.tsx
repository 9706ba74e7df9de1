/*
 * Lists the collections that `useCollections` loads page by page, under an optional search field.
 * Typing goes straight into that hook, and its state decides what fills the space below: a failure
 * notice, a skeleton or the list. The list in turn reports pulling down and nearing its end back
 * to the hook, which supplies the further pages.
 */
import { FlatList, StyleSheet, View } from 'react-native';

import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { useStableCallback } from '@/components/hooks/useStableCallback';
import type { NFTCollection } from '@/services/nft/types';
import { useAuth } from '@/stores/auth/AuthProvider';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { CollectionListItem } from './CollectionListItem';
import { CollectionListSkeleton } from './CollectionListSkeleton';
import { useCollections } from './useCollections';
import { PageListFooter } from '@/components/nft/PageListFooter';
import { gap } from '@/components/nft/useGridSize';

interface CollectionBrowserProps {
  onCollectionPress: (collection: NFTCollection) => void;
  /**
   * Hides only the field. The list is loaded in the same way without it.
   */
  showSearch?: boolean;
  searchPlaceholder?: string;
}

/** All collections, with a search by name. */
export function CollectionBrowser({
  onCollectionPress,
  showSearch = true,
  searchPlaceholder = 'Search collections...',
}: CollectionBrowserProps) {
  const styles = useThemedStyles(createStyles);
  const { updateActivity } = useAuth();
  // `items` is undefined until there is something to show, while an empty array means a finished
  // search without results. The remaining fields stay together in `list`, as the footer takes its
  // loading and retry state from there.
  const { typed, setTyped, items, hasFailed, ...list } = useCollections();
  // The parent may pass a new function on each render. The rows get a stable one, so that this
  // prop alone gives them no reason to render again.
  const handlePress = useStableCallback(onCollectionPress);
  const endSpace = useBottomPadding();
  // The search field stands outside the switch between notice, skeleton and list, so it keeps its
  // text and focus while they replace each other. Failure is tested first, as it would otherwise
  // be hidden by the skeleton when there are no items. The next page is requested once the end is
  // within half a list height. With `handled`, a tap on a row counts while the keyboard is open,
  // instead of just closing it.
  return (
    <View style={styles.fill}>
      {showSearch && (
        <View style={styles.search}>
          <GlassInput
            accessibilityLabel="Search collections"
            leftIcon="search"
            placeholder={searchPlaceholder}
            value={typed}
            onChangeText={setTyped}
            clearButton
            autoCorrect={false}
            autoCapitalize="none"
            returnKeyType="search"
          />
        </View>
      )}
      {hasFailed ? (
        <PageNotice
          icon="cloud-offline-outline"
          text="Failed to load collections. Please try again."
          onRetry={list.reload}
        />
      ) : !items ? (
        <CollectionListSkeleton />
      ) : (
        <FlatList
          data={items}
          keyExtractor={({ contractId }) => String(contractId)}
          renderItem={({ item }) => <CollectionListItem collection={item} onPress={handlePress} />}
          ListEmptyComponent={<NoCollections isSearching={typed !== ''} />}
          ListFooterComponent={<PageListFooter {...list} />}
          refreshing={list.isRefreshing}
          onRefresh={list.refresh}
          onEndReached={list.loadMore}
          onEndReachedThreshold={0.5}
          onScrollBeginDrag={updateActivity}
          keyboardDismissMode="on-drag"
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          contentContainerStyle={[styles.content, { paddingBottom: endSpace }]}
        />
      )}
    </View>
  );
}

/**
 * Goes by the text in the field: any text gives the notice about the search, and an empty field
 * the invitation to search.
 */
const NoCollections = ({ isSearching }: { isSearching: boolean }) =>
  isSearching ? (
    <PageNotice
      icon="search-outline"
      title="No collections found"
      text="Try a different search term"
    />
  ) : (
    <PageNotice
      icon="images-outline"
      title="Search Collections"
      text="Search to discover verified NFT collections on Zun Network"
    />
  );

/**
 * The field and the rows share the same side padding, so their edges line up. The bottom padding
 * is added in the component, as it comes from a hook.
 */
const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({
    fill: { flex: 1 },
    search: { paddingHorizontal: gap, paddingBottom: spacing.md },
    content: { paddingHorizontal: gap },
  });
