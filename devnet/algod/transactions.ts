/*
 * Handles submission, simulation and lookup of transactions. Raw bodies go to the chain or the
 * simulator inside a wrapper that turns a Refusal into status 400, and a lookup by id tries
 * confirmed history before the pool. Parameters and submissions are answered with plain objects,
 * simulation and pending lookups with msgpack.
 */
import { encodeMsgpack, modelsv2 } from 'algosdk';
import type { Chain } from '../chain/Chain.ts';
import { Refusal } from '../chain/errors.ts';
import { MIN_FEE } from '../chain/rules.ts';
import { decodeGroup } from '../chain/wire.ts';
import { HttpError, Reply } from '../http/routes.ts';
import type { Routes } from '../http/routes.ts';
import { pendingResponse, unconfirmedResponse } from './pending.ts';
import { simulationResponse } from './simulation.ts';
import { PROTOCOL } from './status.ts';

const msgpack = (body: Uint8Array) =>
  new Reply(200, body, { 'Content-Type': 'application/msgpack' });

/** Nodes answer with status 400 and the reason when they refuse a transaction. */
function withHttpErrors<T>(prefix: string, work: () => T): T {
  // The work must be synchronous: a promise that rejects later would escape this catch.
  try {
    return work();
  } catch (error) {
    // Other errors pass through unchanged, so a programming mistake is not reported to the client
    // as a refused transaction.
    if (!(error instanceof Refusal)) throw error;
    throw new HttpError(400, prefix + error.message);
  }
}

export const transactionRoutes = (chain: Chain): Routes => ({
  'GET /v2/transactions/params': () => ({
    'consensus-version': PROTOCOL,
    fee: chain.feePerByte,
    'genesis-hash': chain.network.genesisHash,
    'genesis-id': chain.network.genesisId,
    'last-round': chain.lastRound,
    'min-fee': MIN_FEE,
  }),
  'POST /v2/transactions': ({ body }) =>
    withHttpErrors('TransactionPool.Remember: ', () => ({ txId: chain.submit(decodeGroup(body)) })),
  'POST /v2/transactions/simulate': ({ body }) =>
    withHttpErrors('', () => msgpack(simulationResponse(chain, body))),
  'GET /v2/accounts/:address/transactions/pending'({ params }) {
    const topTransactions = chain.pool.ofSender(params.address!);
    const totalTransactions = topTransactions.length;
    return msgpack(
      encodeMsgpack(
        new modelsv2.PendingTransactionsResponse({ topTransactions, totalTransactions }),
      ),
    );
  },
  'GET /v2/transactions/pending/:id'({ params }) {
    const found = chain.history.byId.get(params.id!);
    // The pool is searched only when history has no match, so a confirmed transaction gets its
    // confirmed form. A pool entry can carry an error, which goes into the response.
    const pending = !found && chain.pool.find(params.id!);
    if (pending) return msgpack(encodeMsgpack(unconfirmedResponse(pending.member, pending.error)));
    if (!found)
      throw new HttpError(
        404,
        'could not find the transaction in the transaction pool or in the last 1000 confirmed rounds',
      );
    return msgpack(encodeMsgpack(pendingResponse(found)));
  },
});
