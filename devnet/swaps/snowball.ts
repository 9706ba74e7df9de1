import { assignGroupID, isValidAddress, signLogicSigTransactionObject } from 'algosdk';
import type { Transaction } from 'algosdk';
import { approvingProgram } from '../chain/signatures.ts';
import { base64 } from '../http/json.ts';
import { HttpError } from '../http/routes.ts';
import type { Routes } from '../http/routes.ts';
import { pictureUrl } from '../services/pictures.ts';
import { minimumOf, orderOf, transfer } from './group.ts';
import { inWholeTokens, pools, tokenFacts } from './pools.ts';
import { findRoute } from './routing.ts';
import type { Route, Step } from './routing.ts';
import { offeredTransactions, signerOf } from './tricks.ts';
import type { Provider } from './tricks.ts';
import { WRAPPED_COIN, wrapOnly } from './wrapping.ts';

/** Listed, though no pool trades it */
const WITHOUT_POOL = 40300001;
/** The ARC-200 form of an asset */
const WRAPPED = 413153;

/** The provider has a transaction of its own in every group, which a program has signed. */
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
        ...tokenFacts(chain, id),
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
        return plainQuote(body.amount, wrapOnly(chain, address, from, amount));
      const traded = (id: number) => (provider.wraps && id === 0 ? WRAPPED_COIN : id);
      const route = findRoute(chain, traded(from), traded(to), amount);
      if (!route) throw new HttpError(400, 'No route found for this swap');
      const order = orderOf(route, route.output);
      const minimum = minimumOf(order, slippageTolerance);
      const own = transfer(chain, ownAddress, 0, ownAddress, 0n);
      const offered = offeredTransactions(provider, address, order, minimum);
      const promised = provider.trick === 'promiseNothing' ? 0n : minimum;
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

/** Of what is neither dearer nor cheaper than what it is made of */
const plainQuote = (amount: string, group: Transaction[]) => ({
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
