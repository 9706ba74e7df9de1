import { type NavigationProp, useNavigation } from '@react-navigation/native';

import type { IconName } from '@/components/ui/Icon';
import { PageNotice } from '@/components/ui/content/PageNotice';
import type { NFTToken } from '@/services/nft/types';
import { PageListFooter } from '@/components/nft/PageListFooter';
import type { RouteParamList } from '@/navigation/routes';
import { NFTGridSkeleton } from './NFTGridSkeleton';
import { NFTGridView, type NFTGridViewProps } from './NFTGridView';
import { useImageErrors } from './useImageErrors';
import type { NftList } from '@/components/nft/useNftLists';
import { useNftTheme } from '@/components/nft/useNftTheme';

export interface NftPicker {
  pick: (nft: NFTToken) => void;
  /** "<contract id>:<token id>" of the NFT that is being processed. */
  processingKey?: string;
}

interface NFTGalleryProps extends Pick<NFTGridViewProps, 'showOwnedBadge' | 'ownershipMap'> {
  list: NftList;
  /** If set, a tap picks the NFT instead of opening it. */
  picker?: NftPicker;
  onRefresh: () => void;
  loadingText: string;
  failureText: string;
  empty: { icon: IconName; title?: string; text: string };
}

export const emptyCollection = {
  icon: 'images-outline',
  title: 'No NFTs Found',
  text: 'This collection appears to be empty',
} as const;

/**
 * A grid of NFTs, or its loading, empty or failed state. A tap opens an NFT, and a long press uses it as the app's
 * theme.
 */
export function NFTGallery(props: NFTGalleryProps) {
  const { list, picker, onRefresh, loadingText, failureText, empty, ...badges } = props;
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  const theme = useNftTheme();
  const { imageErrors, onImageError, clearImageErrors } = useImageErrors();

  // What a screen selects from the list may be on a page that isn't loaded yet
  const isUnknown = !list.items || (list.items.length === 0 && list.hasMore);
  if (list.hasFailed || (list.items && isUnknown && !list.isLoadingMore)) {
    const retry = list.hasFailed ? list.reload : (list.retryMore ?? list.loadMore);
    return <PageNotice icon="cloud-offline-outline" text={failureText} onRetry={retry} />;
  }
  if (!list.items || isUnknown) return <NFTGridSkeleton label={loadingText} />;
  return (
    <NFTGridView
      {...badges}
      nfts={list.items}
      onNFTPress={picker?.pick ?? ((nft) => navigate('NFTDetail', { nft }))}
      onNFTLongPress={picker ? undefined : theme.pick}
      processingNFTKey={(picker ?? theme).processingKey}
      imageErrors={imageErrors}
      onImageError={onImageError}
      refreshing={list.isRefreshing}
      onRefresh={() => {
        clearImageErrors(); // pictures that failed before may load now
        onRefresh();
      }}
      onEndReached={list.loadMore}
      empty={<PageNotice {...empty} />}
      footer={<PageListFooter {...list} />}
    />
  );
}
