import type { NetworkId } from '@/services/network/networks';

/** What an NFT's maker wrote about it. Anybody can write anything there. */
export interface NFTMetadata {
  name: string;
  description?: string;
  image?: string;
  image_integrity?: string;
  image_mimetype?: string;
  royalties?: string;
  properties?: object;
}

/** One ARC-72 token. */
export interface NFTToken {
  contractId: number;
  /** Up to 78 decimal digits. */
  tokenId: string;
  owner: string;
  metadataURI?: string;
  metadata: NFTMetadata;
  approved?: unknown;
  mintRound?: number;
  isBurned: boolean;
  /** Present only when the picture may be loaded. */
  imageUrl?: string;
  /** The index leaves it open; screens name the network, as sending needs it. */
  networkId?: NetworkId;
}

export interface NFTTokenPage {
  tokens: NFTToken[];
  /** Present while there are more. */
  nextToken?: string;
}

export interface NFTCollection {
  contractId: number;
  name: string | null;
  totalSupply: number;
  uniqueOwners: number;
  /** 1 is verified. */
  verified?: number;
  imageUrl?: string;
  /** `metadata` is JSON text. */
  firstToken?: { metadata?: string } | null;
}

export interface NFTCollectionPage {
  currentRound: number;
  totalCount: number;
  nextToken?: string;
  collections: NFTCollection[];
}
