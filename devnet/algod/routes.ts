/*
 * Builds the table of REST handlers that answers reads of accounts, assets and applications from
 * the chain's ledger. The status and transaction routes are merged in first, and the whole table
 * then goes through prefixed with the caller's prefix. Handlers look data up when a request comes
 * in and leave its wire shape to the record functions, while a missing asset or holding becomes a
 * 404.
 */
import type { Chain } from '../chain/Chain.ts';
import { prefixed } from '../http/prefixed.ts';
import { HttpError } from '../http/routes.ts';
import type { Routes } from '../http/routes.ts';
import { accountRecord, addressOf } from '../records/accounts.ts';
import { appOf, appRecord, boxNames, boxRecord } from '../records/applications.ts';
import { assetRecord, holdingRecord } from '../records/assets.ts';
import { statusRoutes } from './status.ts';
import { transactionRoutes } from './transactions.ts';

/** The node's REST API for one chain. */
export function algodRoutes(
  prefix: string,
  chain: Chain,
  onAccountRead: (address: string) => void,
): Routes {
  const { ledger } = chain;
  return prefixed(prefix, {
    ...statusRoutes(chain),
    ...transactionRoutes(chain),
    'GET /v2/accounts/:address'(request) {
      const address = addressOf(request);
      // Runs before the record is built, so what it changes on the chain synchronously can still
      // show in this answer.
      onAccountRead(address);
      return accountRecord(chain, address, request.query.get('exclude') === 'all' ? {} : undefined);
    },
    'GET /v2/accounts/:address/assets/:id'(request) {
      const address = addressOf(request);
      const id = Number(request.params.id);
      const holding = ledger.holdings.of(address).get(id);
      const asset = ledger.assets.get(id);
      const created = asset?.creator === address ? assetRecord(asset).params : undefined;
      // An account that created the asset but holds none of it still gets an answer; a 404 needs
      // both parts to be absent.
      if (!holding && !created) throw new HttpError(404, 'account asset info not found');
      return {
        round: chain.lastRound,
        'asset-holding': holding && holdingRecord(id, holding),
        'created-asset': created,
      };
    },
    'GET /v2/assets/:id'({ params }) {
      const asset = ledger.assets.get(Number(params.id));
      if (!asset) throw new HttpError(404, 'asset does not exist');
      return assetRecord(asset);
    },
    'GET /v2/applications/:id': ({ params }) => appRecord(chain, appOf(chain, params.id)),
    'GET /v2/applications/:id/box': (request) => boxRecord(chain, request),
    'GET /v2/applications/:id/boxes': ({ params }) => ({
      boxes: boxNames(chain, appOf(chain, params.id)),
    }),
  });
}
