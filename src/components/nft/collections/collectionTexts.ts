import { NFTService } from '@/services/nft/NFTService';
import type { NFTCollection } from '@/services/nft/types';
import { formatNumber } from '@/utils/numbers/formatting';
import { quoteUnlessName } from '@/utils/sanitizeText';

/** The name comes from the collection's creator, and may be missing or empty. */
export const nameOfCollection = ({ name, contractId }: NFTCollection): string =>
  quoteUnlessName(name) || `Collection ${contractId}`;

export const countText = (count: unknown): string => formatNumber(Number(count || 0));

export const itemsText = ({ totalSupply }: NFTCollection): string =>
  `${countText(totalSupply)} items`;

export const ownersText = ({ uniqueOwners }: NFTCollection): string =>
  `${countText(uniqueOwners)} owners`;

/** The collection's own picture, or else that of its first token. */
export function pictureOfCollection({ imageUrl, firstToken }: NFTCollection): string | undefined {
  if (imageUrl) return NFTService.validateImageUrl(imageUrl);
  if (typeof firstToken?.metadata !== 'string') return undefined;
  return NFTService.validateImageUrl(NFTService.parseMetadata(firstToken.metadata, '').image);
}
