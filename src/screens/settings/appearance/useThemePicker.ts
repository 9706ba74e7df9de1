import { useRef, useState } from 'react';

import type { NftPicker } from '@/components/nft/gallery/NFTGallery';
import { showDialog } from '@/platform/dialogs/dialogs';
import { fetchBytes } from '@/platform/http/fetchBytes';
import { NFTService } from '@/services/nft/NFTService';
import type { NFTToken } from '@/services/nft/types';
import { useTheme } from '@/theme/useTheme';
import { taskQueue } from '@/utils/async/taskQueue';

const NO_IMAGE = 'This NFT does not have a valid image.';
const UNREACHABLE =
  'Unable to load NFT image. Please check your network connection and try another NFT.';
const NO_COLORS = 'Failed to extract colors from NFT image. Please try another NFT.';

const TIME_LIMIT = 15_000;

const isReachable = (url: string): Promise<boolean> =>
  fetchBytes({ url, method: 'HEAD', timeout: TIME_LIMIT }).then(
    ({ ok }) => ok,
    () => false,
  );

/** Makes the tapped NFT the theme. A later tap takes over, so a silent server holds up nothing. */
export function useThemePicker(): NftPicker {
  const { setNFTTheme } = useTheme();
  const [processingKey, setProcessingKey] = useState<string>();
  // One after the other: what is stored and what is shown must end as the same NFT
  const [inTurn] = useState(taskQueue);
  const taps = useRef(0);

  async function handleNFTSelect(nft: NFTToken): Promise<void> {
    const { contractId, tokenId, imageUrl } = nft;
    if (!imageUrl || !NFTService.hasValidImage(nft)) return showDialog('Error', NO_IMAGE);
    const tap = ++taps.current;
    const isLast = () => tap === taps.current;
    setProcessingKey(NFTService.getContractIdentifier(nft));

    const theme = { contractId, tokenId, imageUrl, nftName: NFTService.getDisplayName(nft) };
    const failure = (await isReachable(imageUrl))
      ? await inTurn(async () => {
          if (isLast()) await setNFTTheme(theme);
        }).catch(() => NO_COLORS)
      : UNREACHABLE;
    if (!isLast()) return;
    setProcessingKey(undefined);
    if (failure) showDialog('Error', failure);
  }

  return { processingKey, pick: handleNFTSelect };
}
