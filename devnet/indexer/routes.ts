import { addressParam } from '../algod/routes.ts';
import { accountRecord, appRecord, assetRecord, holdingRecord } from '../algod/records.ts';
import type { AccountParts } from '../algod/records.ts';
import type { Chain } from '../chain/Chain.ts';
import type { ConfirmedTransaction } from '../chain/types.ts';
import { fromKey } from '../contracts/bytes.ts';
import { base64 } from '../http/json.ts';
import { prefixed } from '../http/prefixed.ts';
import { HttpError } from '../http/routes.ts';
import type { Routes } from '../http/routes.ts';
import { numberIn, page, transactionFilter } from './search.ts';
import { transactionRecord } from './transactionRecord.ts';

function partsOf(query: URLSearchParams): AccountParts {
  const left = (query.get('exclude') ?? '').split(',');
  const has = (part: string) => !left.includes(part) && !left.includes('all');
  return {
    assets: has('assets'),
    createdAssets: has('created-assets'),
    apps: has('apps-local-state'),
    createdApps: has('created-apps'),
  };
}

const includes = (text: string | undefined, part: string | null) =>
  !part || (text ?? '').toLowerCase().includes(part.toLowerCase());

/** The indexer's REST interface over one chain. */
export function indexerRoutes(
  prefix: string,
  chain: Chain,
  seen: (address: string) => void,
): Routes {
  const { ledger, history } = chain;
  const answer = (fields: object) => ({ 'current-round': chain.lastRound, ...fields });

  const transactions = (
    list: readonly ConfirmedTransaction[],
    query: URLSearchParams,
    newestFirst: boolean,
  ) => {
    const passes = transactionFilter(query);
    const { items, next } = page(list, query, { newestFirst, passes });
    return answer({ transactions: items.map(transactionRecord), 'next-token': next });
  };

  const assetOf = (id: string | undefined) => {
    const asset = ledger.assets.get(Number(id));
    if (!asset) throw new HttpError(404, `no assets found for asset-id: ${id}`);
    return { ...assetRecord(asset), deleted: false, 'created-at-round': asset.createdRound };
  };

  const appOf = (id: string | undefined) => {
    const app = ledger.apps.get(Number(id));
    if (!app) throw new HttpError(404, `no application found for application-id: ${id}`);
    return app;
  };

  return prefixed(prefix, {
    'GET /health': () => ({
      'db-available': true,
      'is-migrating': false,
      message: String(chain.lastRound),
      round: chain.lastRound,
      version: 'devnet',
    }),
    'GET /v2/accounts/:address'(request) {
      const address = addressParam(request);
      seen(address);
      const account = ledger.accounts.get(address);
      if (!account) throw new HttpError(404, `no accounts found for address: ${address}`);
      return answer({
        account: {
          ...accountRecord(chain, address, partsOf(request.query)),
          'created-at-round': account.createdRound,
          deleted: false,
        },
      });
    },
    'GET /v2/accounts/:address/transactions'(request) {
      return transactions(history.of(addressParam(request)), request.query, true);
    },
    'GET /v2/accounts/:address/assets'(request) {
      const wanted = numberIn(request.query, 'asset-id');
      const holdings = ledger.holdings
        .of(addressParam(request))
        .entries()
        .filter(([id]) => wanted === undefined || id === wanted)
        .sort(([a], [b]) => a - b);
      const { items, next } = page(holdings, request.query);
      return answer({
        assets: items.map(([id, holding]) => ({
          ...holdingRecord(id, holding),
          deleted: false,
          'opted-in-at-round': holding.optedInRound,
        })),
        'next-token': next,
      });
    },
    'GET /v2/accounts'({ query }) {
      const authAddress = query.get('auth-addr');
      const assetId = numberIn(query, 'asset-id');
      const appId = numberIn(query, 'application-id');
      const { items, next } = page(ledger.accounts.keys(), query, {
        passes: (address) =>
          (!authAddress || ledger.accounts.get(address)?.authAddress === authAddress) &&
          (assetId === undefined || ledger.holdings.of(address).has(assetId)) &&
          (appId === undefined || ledger.optIns.of(address).has(appId)),
      });
      const parts = partsOf(query);
      return answer({
        accounts: items.map((address) => accountRecord(chain, address, parts)),
        'next-token': next,
      });
    },
    'GET /v2/transactions': ({ query }) => {
      const address = query.get('address');
      return transactions(address ? history.of(address) : history.all, query, address !== null);
    },
    'GET /v2/transactions/:id'({ params }) {
      const found = history.byId.get(params.id!);
      if (!found) throw new HttpError(404, `no transaction found for transaction id: ${params.id}`);
      return answer({ transaction: transactionRecord(found) });
    },
    'GET /v2/assets'({ query }) {
      const id = numberIn(query, 'asset-id');
      const creator = query.get('creator');
      const { items, next } = page(ledger.assets.values(), query, {
        passes: (asset) =>
          (id === undefined || asset.id === id) &&
          (!creator || asset.creator === creator) &&
          includes(asset.name, query.get('name')) &&
          includes(asset.unitName, query.get('unit')),
      });
      return answer({ assets: items.map(({ id }) => assetOf(String(id))), 'next-token': next });
    },
    'GET /v2/assets/:id': ({ params }) => answer({ asset: assetOf(params.id) }),
    'GET /v2/assets/:id/transactions': ({ params, query }) => {
      query.set('asset-id', params.id!);
      return transactions(history.all, query, false);
    },
    'GET /v2/assets/:id/balances'({ params, query }) {
      const id = assetOf(params.id).index;
      const { items, next } = page(ledger.accounts.keys(), query, {
        passes: (address) => ledger.holdings.of(address).has(id),
      });
      return answer({
        balances: items.map((address) => {
          const holding = ledger.holdings.of(address).get(id)!;
          return { address, amount: holding.amount, 'is-frozen': holding.frozen, deleted: false };
        }),
        'next-token': next,
      });
    },
    'GET /v2/applications/:id': ({ params }) =>
      answer({ application: appRecord(chain, appOf(params.id)) }),
    'GET /v2/applications/:id/boxes'({ params, query }) {
      const { id } = appOf(params.id);
      const { items, next } = page(ledger.boxes.of(id).keys().sort(), query);
      return {
        'application-id': id,
        boxes: items.map((name) => ({ name: base64(fromKey(name)) })),
        'next-token': next,
      };
    },
  });
}
