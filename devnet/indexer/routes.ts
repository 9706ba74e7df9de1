import type { Chain } from '../chain/Chain.ts';
import { prefixed } from '../http/prefixed.ts';
import type { Routes } from '../http/routes.ts';
import { appOf, appRecord, boxNames, boxRecord } from '../records/applications.ts';
import { accountRoutes } from './accounts.ts';
import { assetRoutes } from './assets.ts';
import { answering, page } from './page.ts';
import { transactionRoutes } from './transactions.ts';

/** The indexer's REST interface over one chain. `seen` hears of every account that a client reads. */
export function indexerRoutes(
  prefix: string,
  chain: Chain,
  seen: (address: string) => void,
): Routes {
  const answer = answering(chain);
  return prefixed(prefix, {
    ...accountRoutes(chain, seen),
    ...assetRoutes(chain),
    ...transactionRoutes(chain),
    'GET /health': () => ({
      'db-available': true,
      'is-migrating': false,
      message: String(chain.lastRound),
      round: chain.lastRound,
      version: 'devnet',
    }),
    'GET /v2/applications/:id': ({ params }) =>
      answer({ application: appRecord(chain, appOf(chain, params.id)) }),
    'GET /v2/applications/:id/box': (request) => boxRecord(chain, request),
    'GET /v2/applications/:id/boxes'({ params, query }) {
      const app = appOf(chain, params.id);
      const { items, next } = page(boxNames(chain, app), query);
      return answer({ 'application-id': app.id, boxes: items }, next);
    },
  });
}
