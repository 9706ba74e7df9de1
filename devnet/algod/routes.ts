import { encodeMsgpack, isValidAddress } from 'algosdk';
import type { Chain } from '../chain/Chain.ts';
import { Refusal } from '../chain/errors.ts';
import { MIN_FEE } from '../chain/rules.ts';
import { decodeGroup } from '../chain/wire.ts';
import { HttpError, Reply } from '../http/routes.ts';
import type { Request, Routes } from '../http/routes.ts';
import { prefixed } from '../http/prefixed.ts';
import { accountRecord, assetRecord, holdingRecord } from './records.ts';
import { pendingResponse } from './pending.ts';
import { simulationResponse } from './simulation.ts';

const PROTOCOL = 'https://github.com/algorandfoundation/specs/tree/devnet';

const msgpack = (body: Uint8Array) =>
  new Reply(200, body, { 'Content-Type': 'application/msgpack' });

export function addressParam(request: Request): string {
  const address = request.params.address!;
  if (!isValidAddress(address)) throw new HttpError(400, 'failed to parse the address');
  return address;
}

/** The node's REST interface over one chain. `seen` hears of every account that a client reads. */
export function algodRoutes(prefix: string, chain: Chain, seen: (address: string) => void): Routes {
  const { ledger, history, network } = chain;

  const status = () => ({
    'catchup-time': 0,
    'last-round': chain.lastRound,
    'last-version': PROTOCOL,
    'next-version': PROTOCOL,
    'next-version-round': chain.lastRound + 1,
    'next-version-supported': true,
    'stopped-at-unsupported-round': false,
    'time-since-last-round': 0,
  });

  return prefixed(prefix, {
    'GET /health': () => null,
    'GET /ready': () => null,
    'GET /versions': () => ({
      build: {
        branch: 'devnet',
        build_number: 0,
        channel: 'devnet',
        commit_hash: '',
        major: 4,
        minor: 0,
      },
      genesis_hash_b64: network.genesisHash,
      genesis_id: network.genesisId,
      versions: ['v2'],
    }),
    'GET /v2/status': status,
    async 'GET /v2/status/wait-for-block-after/:round'({ params }) {
      await chain.roundAfter(Number(params.round));
      return status();
    },
    'GET /v2/transactions/params': () => ({
      'consensus-version': PROTOCOL,
      fee: 0,
      'genesis-hash': network.genesisHash,
      'genesis-id': network.genesisId,
      'last-round': chain.lastRound,
      'min-fee': MIN_FEE,
    }),
    'GET /v2/accounts/:address'(request) {
      const address = addressParam(request);
      seen(address);
      const all = request.query.get('exclude') !== 'all';
      return accountRecord(chain, address, all ? undefined : {});
    },
    'GET /v2/accounts/:address/assets/:id'(request) {
      const address = addressParam(request);
      const id = Number(request.params.id);
      const holding = ledger.holdings.of(address).get(id);
      const asset = ledger.assets.get(id);
      const created = asset?.creator === address ? assetRecord(asset).params : undefined;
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
    'POST /v2/transactions'({ body }) {
      try {
        return { txId: chain.submit(decodeGroup(body)) };
      } catch (error) {
        if (!(error instanceof Refusal)) throw error;
        throw new HttpError(400, `TransactionPool.Remember: ${error.message}`);
      }
    },
    'POST /v2/transactions/simulate': ({ body }) => {
      try {
        return msgpack(simulationResponse(chain, body));
      } catch (error) {
        if (!(error instanceof Refusal)) throw error;
        throw new HttpError(400, error.message);
      }
    },
    'GET /v2/transactions/pending/:id'({ params }) {
      const found = history.byId.get(params.id!);
      if (!found)
        throw new HttpError(
          404,
          'could not find the transaction in the transaction pool or in the last 1000 confirmed rounds',
        );
      return msgpack(encodeMsgpack(pendingResponse(found)));
    },
  });
}
