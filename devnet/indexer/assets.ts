/*
 * Answers the indexer's asset queries from the ledger: a search, a lookup by id, and the holders
 * of an asset. The search treats an unknown id as a filter that finds nothing, whereas the other
 * two routes look the asset up first and respond with 404 if there is none.
 */
import type { Chain } from '../chain/Chain.ts';
import type { Asset } from '../chain/types.ts';
import { HttpError } from '../http/routes.ts';
import type { Routes } from '../http/routes.ts';
import { assetRecord } from '../records/assets.ts';
import { createResponse, numberIn, page } from './page.ts';

/**
 * The search refuses any other parameter with status 400, so a new filter has to be listed here as
 * well.
 */
const SEARCH_PARAMETERS = ['asset-id', 'creator', 'include-all', 'limit', 'name', 'next', 'unit'];

/**
 * Ignores case: 'sd' is found in 'USDC'. An absent or empty part matches everything, and a missing
 * text counts as empty, so it matches no other part.
 */
const includes = (text: string | undefined, part: string | null) =>
  !part || (text ?? '').toLowerCase().includes(part.toLowerCase());

export function assetRoutes(chain: Chain): Routes {
  const { ledger } = chain;
  const respond = createResponse(chain);
  const record = (asset: Asset) => ({
    ...assetRecord(asset),
    deleted: false,
    'created-at-round': asset.createdRound,
  });

  const assetOf = (id: string | undefined) => {
    // An id that is not a number becomes NaN, which finds no asset and so ends in the same 404.
    const asset = ledger.assets.get(Number(id));
    if (!asset) throw new HttpError(404, `no assets found for asset-id: ${id}`);
    return asset;
  };

  return {
    'GET /v2/assets'({ query }) {
      const unknown = [...query.keys()].find((name) => !SEARCH_PARAMETERS.includes(name));
      if (unknown) throw new HttpError(400, `Unknown parameter detected: ${unknown}`);
      const id = numberIn(query, 'asset-id');
      const creator = query.get('creator');
      const { items, next } = page(ledger.assets.values(), query, {
        passes: (asset) =>
          (id === undefined || asset.id === id) &&
          (!creator || asset.creator === creator) &&
          includes(asset.name, query.get('name')) &&
          includes(asset.unitName, query.get('unit')),
      });
      return respond({ assets: items.map(record) }, next);
    },
    'GET /v2/assets/:id': ({ params }) => respond({ asset: record(assetOf(params.id)) }),
    'GET /v2/assets/:id/balances'({ params, query }) {
      const { id } = assetOf(params.id);
      // Goes through all accounts and keeps those with an entry for the asset. An entry with
      // amount 0 counts as well, so the lookup with ! below always finds one.
      const { items, next } = page(ledger.accounts.keys(), query, {
        passes: (address) => ledger.holdings.of(address).has(id),
      });
      const balances = items.map((address) => {
        const { amount, frozen } = ledger.holdings.of(address).get(id)!;
        return { address, amount, 'is-frozen': frozen, deleted: false };
      });
      return respond({ balances }, next);
    },
  };
}
