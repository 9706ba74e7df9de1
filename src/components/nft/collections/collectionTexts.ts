import { NFTService } from '@/services/nft/NFTService';
import type { NFTCollection } from '@/services/nft/types';

/** Whoever made a collection named it, and perhaps with nothing. */
export const nameOfCollection = ({ name, contractId }: NFTCollection): string =>
  typeof name === 'string' && name.trim() ? name : `Collection ${contractId}`;

export const countText = (count: unknown): string => Number(count || 0).toLocaleString();

export const itemsText = ({ totalSupply }: NFTCollection): string =>
  `${countText(totalSupply)} items`;

export const ownersText = ({ uniqueOwners }: NFTCollection): string =>
  `${countText(uniqueOwners)} owners`;

/** The collection's own picture, else that of its first token. */
export function pictureOfCollection({ imageUrl, firstToken }: NFTCollection): string | undefined {
  if (imageUrl) return NFTService.validateImageUrl(imageUrl);
  if (typeof firstToken?.metadata !== 'string') return undefined;
  return NFTService.validateImageUrl(NFTService.parseMetadata(firstToken.metadata, '').image);
}
