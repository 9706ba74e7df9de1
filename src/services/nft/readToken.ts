import { parseMetadata, defaultTokenName, validateImageUrl } from './metadata';
import type { NFTToken } from './types';

/** A token in the format of the NFT index. */
export interface TokenRow {
  contractId: number;
  tokenId: string;
  owner: string;
  metadataURI?: string;
  /** JSON text. */
  metadata?: string;
  approved?: unknown;
  'mint-round'?: number;
  isBurned?: boolean;
}

/** Whether the row has the two ids that identify a token. */
export function isTokenRow(row: unknown): row is TokenRow {
  const { contractId, tokenId } = (row ?? {}) as Partial<TokenRow>;
  return Number.isSafeInteger(contractId) && /^\d+$/.test(String(tokenId));
}

export function transformARC72Token(row: TokenRow): NFTToken {
  const tokenId = String(row.tokenId);
  const metadata = row.metadata
    ? parseMetadata(row.metadata, tokenId)
    : { name: defaultTokenName(tokenId) };
  const { metadataURI, 'mint-round': mintRound } = row;
  return {
    contractId: row.contractId,
    tokenId,
    owner: row.owner,
    metadataURI: typeof metadataURI === 'string' ? metadataURI : undefined,
    metadata,
    approved: row.approved,
    mintRound: typeof mintRound === 'number' ? mintRound : undefined,
    isBurned: row.isBurned === true,
    imageUrl: validateImageUrl(metadata.image),
  };
}
