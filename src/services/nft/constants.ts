import { endpoints } from '@/platform/environment';

export const NFT_CONSTANTS = {
  ALGORAND_ADDRESS_LENGTH: 58,
  /** Longer metadata is ignored. */
  MAX_METADATA_SIZE: 50_000,
  /** Milliseconds. */
  REQUEST_TIMEOUT: 10_000,
  /** The same for every active network, as only the Zun network has NFTs. */
  BASE_URL: `${endpoints.lodan}/nft-indexer/v1`,
  MAX_IMAGE_CACHE_SIZE: 100,
};

export const NFT_ERROR_MESSAGES = {
  INVALID_ADDRESS: 'Invalid wallet address format',
  NETWORK_TIMEOUT: 'Request timeout: NFT fetch took too long',
  INVALID_METADATA_STRUCTURE: 'Invalid NFT metadata structure',
};
