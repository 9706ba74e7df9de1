/*
 * Lists NFTs and their collections, filtered by the query and cut into pages. Each handler filters
 * the complete list first, then calls `page`, and builds rows only for the items of that page.
 * `withNextParameter` and `nextTokenOrNull` translate the paging token on the way in and out.
 * Ownership and transfers come from the chain, while metadata, pictures and the verified mark come
 * from `world`.
 */
import { prefixed } from '../http/prefixed.ts';
import type { Request, Routes } from '../http/routes.ts';
import { numberIn, page } from '../indexer/page.ts';
import { collectionNfts, collections, nftTransfers } from '../nfts.ts';
import type { Collection, Nft } from '../nfts.ts';
import type { World } from '../world.ts';
import { pictureUrl } from './pictures.ts';

/** The Lodan API's index of ARC-72 collections and their NFTs. */
export function nftRoutes(world: World): Routes {
  const chain = world.chains.zun;

  function metadataOf({ metadataUri }: Nft, request: Request): string {
    // Only a text `image` can be a path that needs the host, so other values pass unchanged.
    // Without stored metadata, `image` is undefined and the result is "{}".
    const { image, ...rest } = world.nftMetadata.get(metadataUri) ?? {};
    const picture = typeof image === 'string' ? pictureUrl(request, image) : image;
    return JSON.stringify({ ...rest, image: picture });
  }

  // `mintRounds` must use the same "contractId/tokenId" keys as here, because token ids repeat
  // between collections.
  const tokenRow = (nft: Nft, mintRounds: Map<string, number>, request: Request) => ({
    contractId: nft.contractId,
    tokenId: String(nft.tokenId),
    owner: nft.owner,
    approved: nft.approved ?? null,
    metadataURI: nft.metadataUri,
    metadata: metadataOf(nft, request),
    'mint-round': mintRounds.get(`${nft.contractId}/${nft.tokenId}`),
    isBurned: false,
  });

  function collectionRow(collection: Collection, request: Request) {
    // One list serves both the number of distinct owners and the first token. An empty collection
    // has 0 owners and no `firstToken`.
    const nfts = collectionNfts(chain, collection);
    const { imageUrl, verified } = world.tokens.zun.get(collection.contractId) ?? {};
    return {
      contractId: collection.contractId,
      name: collection.name,
      creator: collection.creator,
      mintRound: collection.createdRound,
      totalSupply: collection.totalSupply,
      uniqueOwners: new Set(nfts.map(({ owner }) => owner)).size,
      verified: verified ? 1 : 0,
      imageUrl: pictureUrl(request, imageUrl),
      firstToken: nfts[0] && { metadata: metadataOf(nfts[0], request) },
    };
  }

  return prefixed('/lodan/nft-indexer/v1', {
    'GET /tokens'(request) {
      const { query } = request;
      const owner = query.get('owner');
      const contractId = numberIn(query, 'contractId');
      // The collection filter runs before the NFTs are gathered, so other collections aren't
      // expanded. An undefined `contractId` or an empty `owner` doesn't filter.
      const wanted = collections(chain)
        .filter((collection) => contractId === undefined || collection.contractId === contractId)
        .flatMap((collection) => collectionNfts(chain, collection))
        .filter((nft) => !owner || nft.owner === owner);
      const { items, next } = page(wanted, withNextParameter(query));
      // A Map keeps the last value given for a key, so after the reversal the transfer that
      // `nftTransfers` lists first wins. Rounds listed as 5, 9 for one NFT are entered as 9, 5 and
      // leave 5.
      const mintRounds = new Map(
        nftTransfers(chain)
          .reverse()
          .map(({ contractId, tokenId, transaction }) => [
            `${contractId}/${tokenId}`,
            transaction.round,
          ]),
      );
      return {
        'current-round': chain.lastRound,
        tokens: items.map((nft) => tokenRow(nft, mintRounds, request)),
        'next-token': nextTokenOrNull(next, wanted),
      };
    },
    'GET /collections'(request) {
      const { query } = request;
      const contractId = numberIn(query, 'contractId');
      // Without a name this is the empty string, which every name includes, so the filter lets all
      // collections through.
      const name = (query.get('name') ?? '').toLowerCase();
      const creator = query.get('creator');
      const verified = query.get('verified');
      // `verified` has three cases: absent or empty accepts both kinds, "1" only verified
      // collections, and other values, such as "0", only unverified ones.
      const wanted = collections(chain).filter(
        (collection) =>
          (contractId === undefined || collection.contractId === contractId) &&
          collection.name.toLowerCase().includes(name) &&
          (!creator || collection.creator === creator) &&
          (!verified || isVerified(collection) === (verified === '1')),
      );
      // The complete list, not the page, goes to `nextTokenOrNull` below. With 30 matches a `next`
      // of "20" is kept, while "30" or undefined becomes null.
      const { items, next } = page(wanted, withNextParameter(query));
      return {
        'current-round': chain.lastRound,
        'total-count': wanted.length,
        collections: items.map((collection) => collectionRow(collection, request)),
        'next-token': nextTokenOrNull(next, wanted),
      };
    },
  });

  // A collection without an entry counts as unverified, in line with the 0 in its row.
  function isVerified({ contractId }: Collection): boolean {
    return world.tokens.zun.get(contractId)?.verified ?? false;
  }
}

/** This service calls the parameter "next-token", which the indexers call "next". */
function withNextParameter(query: URLSearchParams): URLSearchParams {
  // The other parameters are copied into a new object, so the request's own query isn't changed.
  const next = query.get('next-token');
  return new URLSearchParams([...query, ...(next ? [['next', next]] : [])] as [string, string][]);
}

/** Unlike the indexers, this service returns no token with the last page. */
const nextTokenOrNull = (next: string | undefined, all: readonly unknown[]) =>
  Number(next) < all.length ? next : null;
