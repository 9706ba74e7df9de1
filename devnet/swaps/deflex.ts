import { assignGroupID } from 'algosdk';
import { subtractFee } from '../chain/contracts/exchange.ts';
import { base64 } from '../http/json.ts';
import { HttpError } from '../http/routes.ts';
import type { Routes } from '../http/routes.ts';
import { person } from '../people.ts';
import { pictureUrl } from '../services/pictures.ts';
import { minimumOf, orderOf, transfer } from './group.ts';
import type { Order } from './group.ts';
import { EXCHANGE, inWholeTokens, getTokenParams } from './pools.ts';
import { findRoute } from './routing.ts';
import { createOfferedGroup, signerOf } from './attacks.ts';
import type { Provider } from './attacks.ts';

/** Adds a transaction of its own to every group, which the client signs with a key from the response. */
export const aggregator = person('aggregator');

interface ExecuteRequest {
  address: string;
  txnPayloadJSON: { data: string } | null;
  /** Percent */
  slippage: number;
}

/** The API of Algorand's swap aggregator, and the public list of assets. */
export function deflexRoutes(provider: Provider): Routes {
  const { chain } = provider;
  const known = provider.world.tokens.algorand;
  const inUsd = (id: number, amount: bigint) =>
    inWholeTokens(chain, id, amount) * (known.get(id)?.price ?? 0);
  return {
    'GET /asa-list/assets.json'(request) {
      const ids = [0, ...chain.ledger.assets.values().map(({ id }) => id)];
      const entry = (id: number) => {
        const { name, symbol, decimals } = getTokenParams(chain, id);
        const png = id ? pictureUrl(request, known.get(id)?.imageUrl) : undefined;
        return { name, unit_name: symbol, decimals, logo: { png }, deleted: false };
      };
      return Object.fromEntries(ids.map((id) => [id, entry(id)]));
    },
    'GET /deflex/fetchQuote'({ query }) {
      if (!query.get('apiKey')) throw new HttpError(401, 'Missing API key');
      const [from, to] = [Number(query.get('fromASAID')), Number(query.get('toASAID'))];
      const amount = BigInt(query.get('amount') ?? 0);
      const feeBps = Number(query.get('feeBps'));
      const asked = { fromASAID: from, toASAID: to, type: query.get('type') };
      const route = findRoute(chain, from, to, amount);
      if (!route)
        return { ...asked, quote: '', route: [], requiredAppOptIns: [], txnPayload: null };
      const output = subtractFee(route.output, BigInt(feeBps));
      return {
        ...asked,
        quote: String(output),
        userPriceImpact: route.priceImpact,
        usdIn: inUsd(from, amount),
        usdOut: inUsd(to, output),
        route: route.legs.map((leg) => ({
          percentage: Number((100n * leg[0]!.input) / amount),
          path: leg.map(({ pool }) => ({ name: `${pool.dex}:${pool.id}` })),
        })),
        requiredAppOptIns: [EXCHANGE],
        txnPayload: { iv: '', data: JSON.stringify(orderOf(route, output, feeBps)) },
      };
    },
    'POST /deflex/fetchExecuteSwapTxns'(request) {
      const { address, txnPayloadJSON, slippage } = request.json<ExecuteRequest>();
      if (!txnPayloadJSON) throw new HttpError(400, 'Missing payload');
      const order = JSON.parse(txnPayloadJSON.data) as Order;
      const own = transfer(chain, aggregator.address, 0, aggregator.address, 0n);
      const offered = createOfferedGroup(
        provider,
        address,
        order,
        minimumOf(order, slippage / 100),
      );
      const txns = assignGroupID([own, ...offered]).map((txn) => {
        const signer = txn === own ? aggregator : signerOf(provider, txn);
        return {
          data: base64(txn.toByte()),
          group: base64(txn.group!),
          logicSigBlob: !!signer && { ...txn.signTxn(signer.secretKey) },
          signature: !!signer && { type: 'secret_key', value: { ...signer.secretKey } },
        };
      });
      return { txns };
    },
  };
}
