import { useState } from 'react';

import { showDialog } from '@/platform/dialogs/dialogs';
import { NFTService } from '@/services/nft/NFTService';
import type { NFTToken } from '@/services/nft/types';
import { useTheme } from '@/theme/useTheme';

/** Gives the app the colours of an NFT's picture. The key names the NFT that is being worked on. */
export function useNftTheme() {
  const { setNFTTheme } = useTheme();
  const [processingKey, setProcessingKey] = useState<string>();

  async function makeTheme(nft: NFTToken): Promise<void> {
    const { contractId, tokenId, imageUrl } = nft;
    if (!imageUrl || !NFTService.hasValidImage(nft)) {
      showDialog('Cannot Set Theme', 'This NFT does not have a valid image.');
      return;
    }
    const key = NFTService.getContractIdentifier(nft);
    setProcessingKey(key);
    try {
      const nftName = NFTService.getDisplayName(nft);
      await setNFTTheme({ contractId, tokenId, imageUrl, nftName });
      showDialog('Success', 'Theme has been set successfully!');
    } catch (error) {
      console.error('Failed to set NFT theme:', error);
      showDialog('Error', 'Failed to extract colors from NFT image. Please try another NFT.');
    }
    setProcessingKey((current) => (current === key ? undefined : current));
  }

  return { processingKey, makeTheme };
}
