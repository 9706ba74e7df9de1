import { type NavigationProp, useNavigation } from '@react-navigation/native';

import type { IconName } from '@/components/ui/Icon';
import { PageNotice } from '@/components/ui/content/PageNotice';
import type { NFTToken } from '@/services/nft/types';
import { PagesEnd } from '@/components/nft/PagesEnd';
import type { RouteParamList } from '@/navigation/routes';
import { NFTGridSkeleton } from './NFTGridSkeleton';
import { NFTGridView, type NFTGridViewProps } from './NFTGridView';
import { useImageErrors } from './useImageErrors';
import type { NftList } from '@/components/nft/useNftLists';
import { useNftTheme } from '@/components/nft/useNftTheme';

export interface NftPicker {
  pick: (nft: NFTToken) => void;
  /** "<contract id>:<token id>" of the NFT that is being worked on. */
  processingKey?: string;
}

interface NFTGalleryProps extends Pick<NFTGridViewProps, 'showOwnedBadge' | 'ownershipMap'> {
  list: NftList;
  /** With one, a tap picks an NFT and opens nothing. */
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

/** A list of NFTs in whatever state it is. Each opens in full, or gives the app its colours. */
export function NFTGallery(props: NFTGalleryProps) {
  const { list, picker, onRefresh, loadingText, failureText, empty, ...badges } = props;
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  const theme = useNftTheme();
  const { imageErrors, onImageError, forget } = useImageErrors();

  if (list.hasFailed) {
    return <PageNotice icon="cloud-offline-outline" text={failureText} onRetry={list.reload} />;
  }
  if (!list.items) return <NFTGridSkeleton label={loadingText} />;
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
        forget(); // what was out of reach may load by now
        onRefresh();
      }}
      onEndReached={list.loadMore}
      empty={<PageNotice {...empty} />}
      footer={<PagesEnd {...list} />}
    />
  );
}
