import { assignGroupID, isValidAddress, signLogicSigTransactionObject } from 'algosdk';
import type { Transaction } from 'algosdk';
import { approvingProgram } from '../chain/signatures.ts';
import { base64 } from '../http/json.ts';
import { HttpError } from '../http/routes.ts';
import type { Routes } from '../http/routes.ts';
import { pictureUrl } from '../services/pictures.ts';
import { minimumOf, orderOf, transfer } from './group.ts';
import { inWholeTokens, pools, getTokenParams } from './pools.ts';
import { findRoute } from './routing.ts';
import type { Route, Step } from './routing.ts';
import { createOfferedGroup, signerOf } from './attacks.ts';
import type { Provider } from './attacks.ts';
import { WRAPPED_COIN, wrapOrUnwrap } from './wrapping.ts';

/** An asset that is listed although no pool has it */
const WITHOUT_POOL = 40300001;
/** An ARC-200 token that is listed as wrapped */
const WRAPPED = 413153;

/** Adds a transaction of its own to every group, signed by a logic signature. */
export const ownAddress = approvingProgram.address().toString();

interface QuoteRequest {
  inputToken: number;
  outputToken: number;
  amount: string;
  address: string;
  slippageTolerance?: number;
}

/** The Zun network's swap API. */
export function snowballRoutes(provider: Provider): Routes {
  const { chain } = provider;
  const known = provider.world.tokens.zun;
  return {
    'GET /snowball/config/tokens'(request) {
      const ids = new Set(pools(chain).flatMap(({ sides }) => sides.map(({ token }) => token)));
      if (chain.ledger.assets.has(WITHOUT_POOL)) ids.add(WITHOUT_POOL);
      const tokens = [...ids].map((id) => ({
        id: String(id),
        ...getTokenParams(chain, id),
        imageUrl: pictureUrl(request, known.get(id)?.imageUrl),
        verified: id === 0 || known.get(id)?.verified === true,
        is_wrapped: id === WRAPPED,
      }));
      return { tokens };
    },
    'POST /snowball/quote'(request) {
      const body = request.json<QuoteRequest>();
      const { inputToken: from, outputToken: to, address, slippageTolerance = 0.01 } = body;
      if (!/^\d+$/.test(body.amount)) throw new HttpError(400, 'Invalid amount');
      if (!isValidAddress(address)) throw new HttpError(400, 'Invalid address');
      const amount = BigInt(body.amount);
      if (from + to === WRAPPED_COIN)
        return oneToOneQuote(body.amount, wrapOrUnwrap(chain, address, from, amount));
      const toPoolToken = (id: number) => (provider.wrapsCoin && id === 0 ? WRAPPED_COIN : id);
      const route = findRoute(chain, toPoolToken(from), toPoolToken(to), amount);
      if (!route) throw new HttpError(400, 'No route found for this swap');
      const order = orderOf(route, route.output);
      const minimum = minimumOf(order, slippageTolerance);
      const own = transfer(chain, ownAddress, 0, ownAddress, 0n);
      const offered = createOfferedGroup(provider, address, order, minimum);
      const promised = provider.attack === 'promiseNothing' ? 0n : minimum;
      return {
        quote: {
          outputAmount: order.output,
          minimumOutputAmount: String(promised),
          rate: inWholeTokens(chain, to, route.output) / inWholeTokens(chain, from, amount),
          priceImpact: route.priceImpact,
          tokenValues: { [from]: known.get(from)?.price, [to]: known.get(to)?.price },
        },
        route: routeRecord(route),
        unsignedTransactions: assignGroupID([own, ...offered]).map((txn) => {
          if (txn === own) return base64(signLogicSigTransactionObject(txn, approvingProgram).blob);
          const signer = signerOf(provider, txn);
          return base64(signer ? txn.signTxn(signer.secretKey) : txn.toByte());
        }),
      };
    },
  };
}

/** For wrapping and unwrapping, which always exchange equal amounts */
const oneToOneQuote = (amount: string, group: Transaction[]) => ({
  quote: { outputAmount: amount, minimumOutputAmount: amount, rate: 1, priceImpact: 0 },
  route: { type: 'direct', pools: [] },
  unsignedTransactions: assignGroupID(group).map((txn) => base64(txn.toByte())),
});

function routeRecord({ legs }: Route) {
  const steps = legs.flat().map(poolRecord);
  return steps.length === legs.length
    ? { type: 'direct', pools: steps }
    : { type: 'multi-hop', hops: steps.map((pool) => ({ pools: [pool] })) };
}

const poolRecord = ({ pool, input, output }: Step) => ({
  poolId: String(pool.id),
  dex: pool.dex,
  inputAmount: String(input),
  outputAmount: String(output),
});
