/*
 * Looks up token prices in `world` for each network, in the different response shapes of the two
 * services.
 */
import type { Routes } from '../http/routes.ts';
import type { World } from '../world.ts';

/** The price services of both networks. */
export const priceRoutes = ({ tokens }: World): Routes => ({
  'GET /prices/zun/markets': () => ({
    aggregates: { weightedAveragePrice: tokens.zun.get(0)?.price ?? 0 },
  }),
  'GET /prices/algorand/assets/price': ({ query }) =>
    (query.get('asset_ids') ?? '').split(',').flatMap((id) => {
      // Ids without a price are left out, but a price of 0 is kept.
      const price = tokens.algorand.get(Number(id))?.price;
      return price === undefined ? [] : [{ network_id: 0, asset_id: Number(id), price }];
    }),
});
