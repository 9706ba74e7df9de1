import { MAX_RESPONSE_BYTES } from '@/platform/http/fetchBytes';
import { type HttpResponse, getWithRetry } from '@/services/network/api/request';
import { withFewerRowsIfTooLarge } from '@/services/network/node/sdk';
import { processInChunks } from '@/utils/async/processInChunks';
import { RequestFailure } from '@/utils/errors/RequestFailure';
import { quoteUnlessName } from '@/utils/sanitizeText';
import { NFT_CONSTANTS, NFT_ERROR_MESSAGES } from './constants';
import {
  defaultTokenName,
  listProperties,
  MAX_NAME_LENGTH,
  parseMetadata,
  validateImageUrl,
} from './metadata';
import type { NFTProperty } from './metadata';
import { isTokenRow, transformARC72Token } from './readToken';
import type { NFTCollection, NFTCollectionPage, NFTToken, NFTTokenPage } from './types';

interface Paging {
  limit?: number;
  nextToken?: string;
}

interface CollectionQuery extends Paging {
  contractId?: number;
  name?: string;
  verified?: boolean;
  blacklisted?: boolean;
  creator?: string;
}

type TokenId = Pick<NFTToken, 'contractId' | 'tokenId'>;

/** Loads NFTs from the Lodan API's NFT index, and has the helper functions that all NFT screens share. */
export class NFTService {
  static readonly parseMetadata = parseMetadata;
  static readonly transformARC72Token = transformARC72Token;
  static readonly validateImageUrl = validateImageUrl;

  static validateAlgorandAddress(address: string): void {
    const { ALGORAND_ADDRESS_LENGTH } = NFT_CONSTANTS;
    if (address?.length !== ALGORAND_ADDRESS_LENGTH || !/^[A-Z2-7]+$/.test(address)) {
      throw new Error(NFT_ERROR_MESSAGES.INVALID_ADDRESS);
    }
  }

  /** Makes one attempt. The timeout applies to the complete response. */
  static async fetchWithTimeout(url: string, maxBytes?: number): Promise<HttpResponse> {
    const timeout = NFT_CONSTANTS.REQUEST_TIMEOUT;
    try {
      return await getWithRetry(url, { timeout, maxBytes, retryAttempts: 1, retryDelay: 0 });
    } catch (error) {
      if (!(error instanceof RequestFailure && error.reason === 'timeout')) throw error;
      throw new Error(NFT_ERROR_MESSAGES.NETWORK_TIMEOUT, { cause: error });
    }
  }

  /** A page of the account's NFTs. Without a limit, the server decides about its length. */
  static async fetchUserNFTs(
    address: string,
    { limit, nextToken }: Paging = {},
  ): Promise<NFTTokenPage> {
    NFTService.validateAlgorandAddress(address);
    const page = await fetchTokens({ owner: address, limit, 'next-token': nextToken }, 'NFTs');
    return { ...page, tokens: page.tokens.filter(({ owner }) => owner === address) };
  }

  static fetchTokensByCollection(
    contractId: number,
    { limit, nextToken }: Paging = {},
  ): Promise<NFTTokenPage> {
    const query = { contractId: String(contractId), limit, 'next-token': nextToken };
    return fetchTokens(query, 'collection tokens');
  }

  static async fetchCollections(options: CollectionQuery = {}): Promise<NFTCollectionPage> {
    const { verified, blacklisted } = options;
    const query = {
      contractId: options.contractId,
      name: options.name,
      verified: verified === undefined ? undefined : verified ? '1' : '0',
      ...(blacklisted !== undefined && { blacklisted: String(blacklisted) }),
      creator: options.creator,
      limit: options.limit,
      'next-token': options.nextToken,
      ...(blacklisted === undefined && { blacklisted: 'false' }),
    };
    const page = await fetchPage('collections', query, 'collections', 'collections');
    return {
      currentRound: page['current-round'] as number,
      totalCount: page['total-count'] as number,
      nextToken: getNextToken(page),
      collections: page.rows as NFTCollection[],
    };
  }

  static getDisplayName({ metadata, tokenId }: Pick<NFTToken, 'metadata' | 'tokenId'>): string {
    return quoteUnlessName(metadata.name, MAX_NAME_LENGTH) || defaultTokenName(tokenId);
  }

  /** How a shared text refers to the token. */
  static getContractIdentifier({ contractId, tokenId }: TokenId): string {
    return `${contractId}:${tokenId}`;
  }

  static hasValidImage({ imageUrl }: NFTToken): boolean {
    return validateImageUrl(imageUrl) !== undefined;
  }

  static formatProperties({ metadata }: NFTToken): NFTProperty[] {
    return listProperties(metadata.properties);
  }

  static createOwnershipMap(tokens: readonly TokenId[]): Set<string> {
    return new Set(tokens.map(({ contractId, tokenId }) => `${contractId}-${tokenId}`));
  }

  static isTokenOwned(contractId: number, tokenId: string, owned: ReadonlySet<string>): boolean {
    return owned.has(`${contractId}-${tokenId}`);
  }
}

type Query = Record<string, string | number | undefined>;
type Page = Record<string, unknown> & { rows: unknown[]; limit?: number };

/** What a page without a limit counts as: if it is too large, an eighth of it is asked for. */
const USUAL_ROWS = 800;
/** More than usual metadata needs. A slow connection can still load it in time. */
const MAX_PAGE_BYTES = 1_000_000;

async function fetchTokens(query: Query, what: string): Promise<NFTTokenPage> {
  const page = await fetchPage('tokens', query, 'tokens', what);
  return {
    tokens: await processInChunks(page.rows.filter(isTokenRow), transformARC72Token),
    nextToken: getNextToken(page),
    limit: page.limit,
  };
}

/** With fewer rows if they are too large: anybody can create NFTs with any amount of metadata, and send them. */
async function fetchPage(
  path: string,
  query: Query,
  listField: string,
  what: string,
): Promise<Page> {
  const wanted = Number(query.limit) || USUAL_ROWS;
  try {
    return await withFewerRowsIfTooLarge(wanted, async (rowCount) => {
      const limit = rowCount < wanted ? rowCount : query.limit;
      const maxBytes = rowCount > 1 ? MAX_PAGE_BYTES : MAX_RESPONSE_BYTES;
      const parameters = Object.entries({ ...query, limit }).flatMap(([key, value]) =>
        value ? [[key, String(value)]] : [],
      );
      const url = `${NFT_CONSTANTS.BASE_URL}/${path}?${new URLSearchParams(parameters)}`;
      const response = await NFTService.fetchWithTimeout(url, maxBytes);
      if (!response.ok) {
        throw new Error(`Failed to fetch ${what}: ${response.status} ${response.statusText}`);
      }
      const body = response.json() as Record<string, unknown> | null;
      const rows = body?.[listField];
      if (!Array.isArray(rows)) throw new Error(`The NFT index answered without ${listField}`);
      return { ...body, rows, limit: Number(limit) || undefined };
    });
  } catch (error) {
    console.error(`Error fetching ${what}:`, error);
    throw error;
  }
}

const getNextToken = (page: Page): string | undefined =>
  page['next-token'] ? String(page['next-token']) : undefined;
