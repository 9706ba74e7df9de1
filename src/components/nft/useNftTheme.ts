import { useRef, useState } from 'react';

import { showDialog } from '@/platform/dialogs/dialogs';
import { fetchBytes } from '@/platform/http/fetchBytes';
import { NFTService } from '@/services/nft/NFTService';
import type { NFTToken } from '@/services/nft/types';
import { useTheme } from '@/theme/useTheme';
import { taskQueue } from '@/utils/async/taskQueue';

const UNREACHABLE =
  'Unable to load NFT image. Please check your network connection and try another NFT.';
const NO_COLORS = 'Failed to extract colors from NFT image. Please try another NFT.';

const TIME_LIMIT = 15_000;

const isReachable = (url: string): Promise<boolean> =>
  fetchBytes({ url, method: 'HEAD', timeout: TIME_LIMIT }).then(
    ({ ok }) => ok,
    () => false,
  );

/**
 * Gives the app the colours of an NFT's picture. A later choice takes over, so a silent server holds up nothing.
 * A picker shows the new colours, which then need no words, and asks first whether the picture is there: some servers
 * refuse that question and give the picture all the same.
 */
export function useNftTheme({ isPicker = false } = {}) {
  const { setNFTTheme } = useTheme();
  /** Names the NFT that is being worked on. */
  const [processingKey, setProcessingKey] = useState<string>();
  // One after the other: what is stored and what is shown must end as the same NFT
  const [runExclusive] = useState(taskQueue);
  const choices = useRef(0);

  async function pick(nft: NFTToken): Promise<void> {
    const { contractId, tokenId, imageUrl } = nft;
    if (!imageUrl || !NFTService.hasValidImage(nft)) {
      showDialog('Cannot Set Theme', 'This NFT does not have a valid image.');
      return;
    }
    const choice = ++choices.current;
    const isLast = () => choice === choices.current;
    setProcessingKey(NFTService.getContractIdentifier(nft));

    const theme = { contractId, tokenId, imageUrl, nftName: NFTService.getDisplayName(nft) };
    const failure =
      !isPicker || (await isReachable(imageUrl))
        ? await runExclusive(async () => {
            if (isLast()) await setNFTTheme(theme);
          }).catch(() => NO_COLORS)
        : UNREACHABLE;
    if (!isLast()) return;
    setProcessingKey(undefined);
    if (failure) showDialog('Error', failure);
    else if (!isPicker) showDialog('Success', 'Theme has been set successfully!');
  }

  return { processingKey, pick };
}
