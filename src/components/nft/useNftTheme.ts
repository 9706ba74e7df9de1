import { useRef, useState } from 'react';

import { showDialog } from '@/platform/dialogs/dialogs';
import { fetchBytes } from '@/platform/http/fetchBytes';
import { NFTService } from '@/services/nft/NFTService';
import type { NFTToken } from '@/services/nft/types';
import { useTheme } from '@/theme/useTheme';
import { taskQueue } from '@/utils/async/taskQueue';
import { unlessStorageFull } from '@/utils/errors/StorageFull';

const UNREACHABLE =
  'Unable to load NFT image. Please check your network connection and try another NFT.';
const NO_COLORS = 'Failed to extract colors from NFT image. Please try another NFT.';

const TIMEOUT_MS = 15_000;

const isReachable = (url: string): Promise<boolean> =>
  fetchBytes({ url, method: 'HEAD', timeout: TIMEOUT_MS }).then(
    ({ ok }) => ok,
    () => false,
  );

/**
 * Uses an NFT's picture for the app's colours. A later choice replaces an earlier one, so a server that doesn't
 * respond blocks nothing. With `isPicker`, the new colours are visible at once and need no success message, and the
 * picture is requested with HEAD first. Otherwise that check is skipped, because some servers refuse HEAD requests
 * but deliver the picture.
 */
export function useNftTheme({ isPicker = false } = {}) {
  const { setNFTTheme } = useTheme();
  /** "<contract id>:<token id>" of the NFT that is being processed. */
  const [processingKey, setProcessingKey] = useState<string>();
  // Runs one change at a time, so that the stored and the visible theme end as the same NFT
  const [runExclusive] = useState(taskQueue);
  const choiceCount = useRef(0);

  async function pick(nft: NFTToken): Promise<void> {
    const { contractId, tokenId, imageUrl } = nft;
    if (!imageUrl || !NFTService.hasValidImage(nft)) {
      const title = isPicker ? 'Error' : 'Cannot Set Theme';
      showDialog(title, 'This NFT does not have a valid image.');
      return;
    }
    const choice = ++choiceCount.current;
    const isLatest = () => choice === choiceCount.current;
    setProcessingKey(NFTService.getContractIdentifier(nft));

    const theme = { contractId, tokenId, imageUrl, nftName: NFTService.getDisplayName(nft) };
    const failure =
      !isPicker || (await isReachable(imageUrl))
        ? await runExclusive(async () => {
            if (isLatest()) await setNFTTheme(theme);
          }).catch((error) => unlessStorageFull(error, NO_COLORS))
        : UNREACHABLE;
    if (!isLatest()) return;
    setProcessingKey(undefined);
    if (failure) showDialog('Error', failure);
    else if (!isPicker) showDialog('Success', 'Theme has been set successfully!');
  }

  return { processingKey, pick };
}
