import { useCallback } from 'react';

import { useFailureState } from '@/platform/http/reconnections';
import { NFT_CONSTANTS } from '@/services/nft/constants';

const none: ReadonlySet<string> = new Set();

/**
 * The NFTs whose pictures failed to load, as "<contract id>:<token id>". The number is limited: the oldest are
 * removed.
 */
export function useImageErrors() {
  const [imageErrors, setImageErrors] = useFailureState(none);
  const onImageError = useCallback(
    (contractId: number, tokenId: string) => {
      setImageErrors((known) => {
        const keys = [...known, `${contractId}:${tokenId}`];
        return new Set(keys.slice(-NFT_CONSTANTS.MAX_IMAGE_CACHE_SIZE));
      });
    },
    [setImageErrors],
  );
  const clearImageErrors = useCallback(() => setImageErrors(none), [setImageErrors]);
  return { imageErrors, onImageError, clearImageErrors };
}
