/*
 * Answers the indexer's account queries from the ledger: one account, a filtered list of accounts,
 * and the holdings or application states of one address. The list routes pass the ledger's entries
 * with a test to the shared paging function and build records only for the items it returns.
 * Reading a single account also reports the address to a callback, which may create the account;
 * the other routes have no such effect.
 */
import type { Chain } from '../chain/Chain.ts';
import { HttpError } from '../http/routes.ts';
import type { Routes } from '../http/routes.ts';
import { accountRecord, addressOf } from '../records/accounts.ts';
import type { AccountParts } from '../records/accounts.ts';
import { localStateRecord } from '../records/applications.ts';
import { holdingRecord } from '../records/assets.ts';
import { createResponse, numberIn, page } from './page.ts';

/** With more of them, an account is refused, and with it the whole page. */
const MAX_RESOURCES = 1000;

/**
 * Turns the comma-separated exclude parameter into flags. 'assets,created-apps' leaves
 * createdAssets and apps on, 'all' turns all four off, and a missing parameter splits into one
 * empty name, which excludes nothing.
 */
function partsOf(query: URLSearchParams): AccountParts {
  const excluded = (query.get('exclude') ?? '').split(',');
  const includes = (part: string) => !excluded.includes(part) && !excluded.includes('all');
  return {
    assets: includes('assets'),
    createdAssets: includes('created-assets'),
    apps: includes('apps-local-state'),
    createdApps: includes('created-apps'),
  };
}

export function accountRoutes(chain: Chain, onAccountRead: (address: string) => void): Routes {
  const { ledger } = chain;
  const respond = createResponse(chain);
  const record = (address: string, query: URLSearchParams) => {
    const account = accountRecord(chain, address, partsOf(query));
    // All array fields of the record count together, so 600 entries in one and 401 in another make
    // 1001 and are refused, while exactly 1000 pass.
    const lists = Object.values(account).filter(Array.isArray);
    if (lists.flat().length > MAX_RESOURCES) throw new HttpError(400, 'Result limit exceeded');
    const createdRound = ledger.accounts.get(address)?.createdRound;
    return { ...account, 'created-at-round': createdRound, deleted: false };
  };

  return {
    'GET /v2/accounts/:address'(request) {
      const address = addressOf(request);
      // Has to come before the check below. devnet.ts funds new addresses in this callback, so a
      // first read finds an account instead of ending in 404. With the 'empty' seed it does
      // nothing, and the 404 remains.
      onAccountRead(address);
      if (!ledger.accounts.has(address))
        throw new HttpError(404, `no accounts found for address: ${address}`);
      return respond({ account: record(address, request.query) });
    },
    'GET /v2/accounts'({ query }) {
      const authAddress = query.get('auth-addr');
      const assetId = numberIn(query, 'asset-id');
      const appId = numberIn(query, 'application-id');
      // The filters combine: an account has to pass each one that is given, and an absent one lets
      // all accounts through.
      const { items, next } = page(ledger.accounts.keys(), query, {
        passes: (address) =>
          (!authAddress || ledger.accounts.get(address)?.authAddress === authAddress) &&
          (assetId === undefined || ledger.holdings.of(address).has(assetId)) &&
          (appId === undefined || ledger.optIns.of(address).has(appId)),
      });
      return respond({ accounts: items.map((address) => record(address, query)) }, next);
    },
    'GET /v2/accounts/:address/assets'(request) {
      const assetId = numberIn(request.query, 'asset-id');
      // Sorted by ascending asset id, so the order of the pages does not depend on the order in
      // which the account opted in.
      const holdings = ledger.holdings
        .of(addressOf(request))
        .entries()
        .sort(([a], [b]) => a - b);
      const { items, next } = page(holdings, request.query, {
        passes: ([id]) => assetId === undefined || id === assetId,
      });
      const assets = items.map(([id, holding]) => ({
        ...holdingRecord(id, holding),
        deleted: false,
        'opted-in-at-round': holding.optedInRound,
      }));
      return respond({ assets }, next);
    },
    'GET /v2/accounts/:address/apps-local-state'(request) {
      const appId = numberIn(request.query, 'application-id');
      const { items, next } = page(ledger.optIns.of(addressOf(request)).entries(), request.query, {
        passes: ([id]) => appId === undefined || id === appId,
      });
      const states = items.map(([id, state]) => localStateRecord(id, state));
      return respond({ 'apps-local-states': states }, next);
    },
  };
}
