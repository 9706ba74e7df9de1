import type { NetworkId } from '@/services/network/networks';

/** Written by the NFT's creator, so it can contain anything. */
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
  /** Only if it is a valid web address. */
  imageUrl?: string;
  /** Not in the API's response: the screens set it, because sending needs it. */
  networkId?: NetworkId;
}

export interface NFTTokenPage {
  tokens: NFTToken[];
  /** Undefined on the last page. */
  nextToken?: string;
  /** How many were asked for in the end: fewer if their metadata is huge. Pass it to the next request. */
  limit?: number;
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
