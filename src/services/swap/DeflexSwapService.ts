import type { DeflexClient, DeflexQuote } from '@txnlab/deflex';
import type { TransactionSigner } from 'algosdk';

import { endpoints, swapProviders } from '@/platform/environment';
import { fetchText } from '@/platform/http/fetchText';
import { parseCompleteJson, retryIfTruncated } from '@/platform/http/truncatedResponses';
import { getNetworkConfig, NetworkId } from '@/services/network/networks';
import { loadSdk } from '@/services/network/node/sdk';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { RequestFailure } from '@/utils/errors/RequestFailure';
import { readToken } from './readToken';
import { DEFAULT_SLIPPAGE, lessSlippage } from './slippage';
import { TokenCache } from './TokenCache';
import {
  SwapServiceError,
  type SwapProvider,
  type SwapQuote,
  type SwapQuoteRequest,
  type SwapRoute,
  type SwapToken,
} from './types';

const TIME_LIMIT = 30_000;
const FEE_BASIS_POINTS = 50;
/**
 * Of sixteen. The rest is for what holds the group to its promise: mostly one, more for assets that contracts may
 * move.
 */
const LARGEST_SWAP = 14;

interface ListedAsset {
  name?: string;
  unit_name?: string;
  decimals?: number;
  logo?: { png?: string; svg?: string };
  deleted?: boolean;
}

export class DeflexApiError extends SwapServiceError {
  override readonly name = 'DeflexApiError';

  constructor(message: string, statusCode?: number, options?: ErrorOptions) {
    super(message, 'deflex', statusCode, options);
  }
}

/** Algorand's provider: the aggregator's quotes, for the tokens of the public list of assets. */
export class DeflexSwapService implements SwapProvider {
  private static instance?: DeflexSwapService;

  static getInstance(): DeflexSwapService {
    return (this.instance ??= new DeflexSwapService());
  }

  private client?: DeflexClient;
  private readonly cache = new TokenCache(
    readAsaList,
    'Failed to fetch tokens from Tinyman ASA list:',
  );

  getTokens = () => this.cache.list();
  getTokenById = async (id: number) => this.cache.remembered(id) ?? this.cache.find(id);
  isTokenSwappable = async (id: number) => (await this.cache.find(id)) !== undefined;

  async getClient(): Promise<DeflexClient> {
    return (this.client ??= await openAggregator());
  }

  async getQuote(request: SwapQuoteRequest): Promise<SwapQuote> {
    if (!request.userAddress)
      throw new DeflexApiError('User address is required for Deflex quotes');
    try {
      // The aggregator's client would wait for ever
      const quote = await withTimeLimit(this.askAggregator(request), TIME_LIMIT);
      if (!quote) throw new RequestFailure('timeout');
      return quote;
    } catch (error) {
      if (error instanceof DeflexApiError) throw error;
      const message = (error as Error)?.message || 'Failed to get quote from Deflex';
      throw new DeflexApiError(message, undefined, { cause: error });
    }
  }

  buildUnifiedRoute({ route }: Partial<Pick<DeflexQuote, 'route'>>): SwapRoute {
    const paths = (route ?? []).map((leg) => leg.path ?? []);
    const pools = paths.flat().map(({ name }) => ({
      poolId: name || 'unknown',
      dex: name?.split(':')[0] || 'unknown',
      inputAmount: '0',
      outputAmount: '0',
    }));
    const totalPools = pools.length;
    return paths.some((path) => path.length > 1)
      ? { type: 'multi-hop', hops: pools.map((pool) => ({ pools: [pool] })), totalPools }
      : { type: 'direct', pools, totalPools };
  }

  private async askAggregator(request: SwapQuoteRequest): Promise<SwapQuote> {
    const { inputTokenId, outputTokenId, userAddress: address } = request;
    const slippage = request.slippageTolerance || DEFAULT_SLIPPAGE;
    const client = await this.getClient();
    const quote = await client.newQuote({
      fromASAID: inputTokenId,
      toASAID: outputTokenId,
      amount: BigInt(request.amount),
      type: 'fixed-input',
      address,
      maxGroupSize: LARGEST_SWAP,
    });
    if (!quote.quote) throw new DeflexApiError('No route found for this swap');
    const group = await composeGroup(client, { quote, address, slippage });
    const input = await this.getTokenById(inputTokenId);
    const output = await this.getTokenById(outputTokenId);
    const sold = input && Number(request.amount) / 10 ** input.decimals;
    const bought = output && Number(quote.quote) / 10 ** output.decimals;
    return {
      outputAmount: String(quote.quote),
      minimumOutputAmount: String(lessSlippage(quote.quote, slippage)),
      rate: sold === undefined || bought === undefined ? undefined : sold && bought / sold,
      priceImpact: Number(quote.userPriceImpact) || 0,
      route: this.buildUnifiedRoute(quote),
      ...group,
      usdIn: quote.usdIn,
      usdOut: quote.usdOut,
    };
  }
}

async function openAggregator(): Promise<DeflexClient> {
  const { DeflexClient } = await import('@txnlab/deflex');
  const { algodUrl, port } = getNetworkConfig(NetworkId.ALGORAND_MAINNET);
  class Aggregator extends DeflexClient {
    override fetchQuote(...request: Parameters<DeflexClient['fetchQuote']>) {
      return super.fetchQuote(...request).catch(tellFailure);
    }

    override fetchSwapTransactions(...request: Parameters<DeflexClient['fetchSwapTransactions']>) {
      return super.fetchSwapTransactions(...request).catch(tellFailure);
    }
  }
  return new Aggregator({
    apiKey: swapProviders.deflexApiKey,
    apiBaseUrl: endpoints.deflex,
    algodUri: algodUrl,
    algodPort: port,
    referrerAddress: swapProviders.deflexReferrer,
    feeBps: FEE_BASIS_POINTS,
    autoOptIn: true,
  });
}

/** The library makes its requests itself: without a status, there was no answer or half of one. */
function tellFailure(cause: object): never {
  if ('status' in cause || 'response' in cause) throw cause;
  const reason = cause instanceof SyntaxError ? 'truncated' : 'noConnection';
  throw new RequestFailure(reason, { cause });
}

/**
 * The client puts opt-ins in front of the aggregator's transactions and gives all a new group id, so the
 * signatures that came with them fit neither their places nor the group. It signs them anew when asked to
 * sign the whole, and tells on the way which ones are the user's: those go on unsigned.
 */
async function composeGroup(
  client: DeflexClient,
  swap: { quote: DeflexQuote; address: string; slippage: number },
): Promise<Pick<SwapQuote, 'unsignedTransactions' | 'signAgain'>> {
  const { bytesToBase64, makeEmptyTransactionSigner } = await loadSdk();
  const users = new Set<number>();
  const signer: TransactionSigner = (group, indexes) => {
    for (const index of indexes) users.add(index);
    return makeEmptyTransactionSigner()(group, indexes);
  };
  const composer = await client.newSwap({ ...swap, signer });
  const signed = await composer.sign();
  const members = composer.buildGroup();
  return {
    unsignedTransactions: members.map(({ txn }, i) =>
      bytesToBase64(users.has(i) ? txn.toByte() : signed[i]!),
    ),
    signAgain: async (group, place) => (await members[place]!.signer(group, [place]))[0],
  };
}

async function readAsaList(): Promise<SwapToken[]> {
  const url = `${endpoints.asaList}/assets.json`;
  const list = await retryIfTruncated(async () => {
    const { ok, status, text } = await fetchText({ url, headers: {}, timeout: TIME_LIMIT });
    if (!ok) throw new DeflexApiError(`Failed to fetch Tinyman ASA list: ${status}`, status);
    return parseCompleteJson(text) as Record<string, ListedAsset>;
  });
  return Object.entries(list)
    .filter(([, asset]) => !asset.deleted)
    .flatMap(([id, { unit_name: symbol, name, decimals, logo }]) => {
      const listed = { id: parseInt(id, 10), symbol, name, decimals: decimals || 0 };
      const logos = [logo?.png, logo?.svg];
      return readToken({ ...listed, logos, verified: true }, NetworkId.ALGORAND_MAINNET) ?? [];
    });
}
