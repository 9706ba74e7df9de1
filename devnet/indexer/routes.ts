/*
 * Builds the route table of the indexer by merging the account, asset and transaction routes with
 * handlers for health, blocks and applications, all under one prefix. The handlers here read the
 * chain when a request arrives. Application answers mostly go through a shared wrapper that adds
 * the current round, while health and block answers are plain objects.
 */
import { SECONDS_PER_ROUND } from '../chain/Chain.ts';
import type { Chain } from '../chain/Chain.ts';
import { prefixed } from '../http/prefixed.ts';
import { HttpError } from '../http/routes.ts';
import type { Routes } from '../http/routes.ts';
import { appOf, appRecord, boxNames, boxRecord } from '../records/applications.ts';
import { accountRoutes } from './accounts.ts';
import { assetRoutes } from './assets.ts';
import { createResponse, page } from './page.ts';
import { transactionRoutes } from './transactions.ts';

/** The indexer's REST API for one chain. */
export function indexerRoutes(
  prefix: string,
  chain: Chain,
  onAccountRead: (address: string) => void,
): Routes {
  // Reads the indexed round anew on each call, so one wrapper can serve every request.
  const respond = createResponse(chain);
  return prefixed(prefix, {
    ...accountRoutes(chain, onAccountRead),
    ...assetRoutes(chain),
    ...transactionRoutes(chain),
    'GET /health': () => ({
      'db-available': true,
      'is-migrating': false,
      message: String(chain.indexedRound),
      round: chain.indexedRound,
      version: 'devnet',
    }),
    'GET /v2/blocks/:round'({ params }) {
      const round = Number(params.round);
      if (round > chain.indexedRound)
        throw new HttpError(404, `error while looking up block ${round}`);
      // Blocks are dated backwards from the newest one: with last round 10, round 7 lies three
      // round lengths before the last round's time.
      return {
        round,
        timestamp: chain.lastRoundTime - (chain.lastRound - round) * SECONDS_PER_ROUND,
      };
    },
    'GET /v2/applications/:id': ({ params }) =>
      respond({ application: appRecord(chain, appOf(chain, params.id)) }),
    'GET /v2/applications/:id/box': (request) => boxRecord(chain, request),
    'GET /v2/applications/:id/boxes'({ params, query }) {
      const app = appOf(chain, params.id);
      const { items, next } = page(boxNames(chain, app), query);
      return respond({ 'application-id': app.id, boxes: items }, next);
    },
  });
}
