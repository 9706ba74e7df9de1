/*
 * Answers searches for transactions, lookups by id and requests for an application's logs. The
 * asset and log routes write the id from the path into the query, so that the same filter serves
 * them as well as free searches. Matches are cut into pages and converted to records or log
 * entries.
 */
import type { Chain } from '../chain/Chain.ts';
import type { ConfirmedTransaction } from '../chain/types.ts';
import { base64 } from '../http/json.ts';
import { HttpError } from '../http/routes.ts';
import type { Routes } from '../http/routes.ts';
import { addressOf } from '../records/accounts.ts';
import { appOf } from '../records/applications.ts';
import { logsOf } from '../tokens.ts';
import { rowCounter, transactionFilter } from './filter.ts';
import { createResponse, page } from './page.ts';
import { transactionRecord } from './transactionRecord.ts';

export function transactionRoutes(chain: Chain): Routes {
  // Taken once, so the chain has to keep using this same history object.
  const { history } = chain;
  const respond = createResponse(chain);
  // With indexed round 10, a transaction of round 12 stays hidden from searches and lookups until
  // the indexed round reaches 12.
  const isIndexed = ({ round }: ConfirmedTransaction) => round <= chain.indexedRound;

  /** As with a real indexer, only searches for one account return the newest transaction first. */
  const search = (query: URLSearchParams, address?: string | null) => {
    const isWanted = transactionFilter(query);
    const passes = (txn: ConfirmedTransaction) => isIndexed(txn) && isWanted(txn);
    // With an address the limit counts rows, not transactions, so a page can hold fewer
    // transactions than the limit. Hidden transactions never move the token, so a later page can
    // still find them.
    const { items, next } = address
      ? page(history.of(address), query, {
          newestFirst: true,
          passes,
          countRows: rowCounter(query, address),
        })
      : page(history.all, query, { passes });
    return respond({ transactions: items.map(transactionRecord) }, next);
  };

  return {
    'GET /v2/accounts/:address/transactions': (request) =>
      search(request.query, addressOf(request)),
    'GET /v2/transactions': ({ query }) => search(query, query.get('address')),
    'GET /v2/transactions/:id'({ params }) {
      const found = history.byId.get(params.id!);
      if (!found || !isIndexed(found))
        throw new HttpError(404, `no transaction found for transaction id: ${params.id}`);
      return respond({ transaction: transactionRecord(found) });
    },
    'GET /v2/assets/:id/transactions'({ params, query }) {
      // Must happen before the search builds its filter; it also replaces an `asset-id` sent by
      // the client.
      query.set('asset-id', params.id!);
      return search(query);
    },
    'GET /v2/applications/:id/logs'({ params, query }) {
      const { id } = appOf(chain, params.id);
      query.set('application-id', String(id));
      const { items, next } = page(history.all, query, { passes: transactionFilter(query) });
      // A transaction can hold logs of several apps: from entries of apps 7, 9 and 7, a request
      // for app 7 keeps the first and third.
      const data = items.map((transaction) => ({
        txid: transaction.id,
        logs: [...logsOf(transaction)].flatMap(([appId, log]) => (appId === id ? base64(log) : [])),
      }));
      return respond({ 'application-id': id, 'log-data': data }, next);
    },
  };
}
