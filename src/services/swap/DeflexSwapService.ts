/*
 * Gets swap quotes with their transaction groups from the aggregator, and the tokens from a
 * separate asset list. `getQuote` puts a time limit around `requestQuote`, which asks the client
 * for a quote, composes the group and then looks up both tokens to calculate the rate. The client
 * is created at the first use and then kept, with its requests wrapped so that lost ones are
 * repeated. Whatever goes wrong, `getQuote` rejects with a `DeflexApiError` that keeps the
 * original error as its cause if it had to be converted.
 */
import type { DeflexClient, DeflexQuote, HTTPError } from '@txnlab/deflex';
import type { TransactionSigner } from 'algosdk';

import { endpoints, swapProviders } from '@/platform/environment';
import { fetchText } from '@/platform/http/fetchText';
import { parseCompleteJson, retryIfLost } from '@/platform/http/truncatedResponses';
import { getNetworkConfig, NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { loadSdk } from '@/services/network/node/sdk';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { RequestFailure } from '@/utils/errors/RequestFailure';
import { readErrorMessage } from './readErrorMessage';
import { readPriceImpact } from './readPriceImpact';
import { readToken } from './readToken';
import { DEFAULT_SLIPPAGE, minimumAfterSlippage } from './slippage';
import { TokenCache } from './TokenCache';
import {
  SwapServiceError,
  type SwapProvider,
  type SwapQuote,
  type SwapQuoteRequest,
  type SwapRoute,
  type SwapToken,
} from './types';

const TIMEOUT_MS = 30_000;
/**
 * 50 basis points are 0.5 percent, so 5 of every 1000 units.
 */
const FEE_BASIS_POINTS = 50;
/**
 * A group has at most 16. The others are left for the guards: usually one, and more if the contracts can move other
 * assets of the account.
 */
const MAX_SWAP_TRANSACTIONS = 14;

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

/** The provider for Algorand: an aggregator for the quotes, and a public asset list for the tokens. */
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
  /**
   * A cached token is good enough even after its expiry, which spares a quote from waiting for the
   * list. Only an unknown id goes through `find`, which loads the list again if it has expired.
   * `isTokenSwappable` goes that way at once, as it depends on the current list.
   */
  getTokenById = async (id: number) => this.cache.getCached(id) ?? this.cache.find(id);
  isTokenSwappable = async (id: number) => (await this.cache.find(id)) !== undefined;

  async getClient(): Promise<DeflexClient> {
    // If the creation fails, nothing is assigned, and the next call tries again.
    return (this.client ??= await createClient());
  }

  async getQuote(request: SwapQuoteRequest): Promise<SwapQuote> {
    if (!request.userAddress)
      throw new DeflexApiError('User address is required for Deflex quotes');
    try {
      // The aggregator's client has no timeout
      const quote = await withTimeLimit(this.requestQuote(request), TIMEOUT_MS);
      // `requestQuote` returns an object or throws, so an empty result means that the time is
      // over. The failure is caught below and becomes the cause of the `DeflexApiError`, where its
      // reason can still be found.
      if (!quote) throw new RequestFailure('timeout');
      return quote;
    } catch (error) {
      // These errors already have a readable message and perhaps a status code, which wrapping
      // them again would hide.
      if (error instanceof DeflexApiError) throw error;
      const message = (error as Error)?.message || 'Failed to get quote from Deflex';
      throw new DeflexApiError(message, undefined, { cause: error });
    }
  }

  buildUnifiedRoute({ route }: Partial<Pick<DeflexQuote, 'route'>>): SwapRoute {
    const paths = (route ?? []).map((leg) => leg.path ?? []);
    // The exchange is the part of the pool's name before the first colon: "A:B" gives "A", and a
    // name without a colon is used whole. The amounts are placeholders, as none are read from the
    // route.
    const pools = paths.flat().map(({ name }) => ({
      poolId: name || 'unknown',
      dex: name?.split(':')[0] || 'unknown',
      inputAmount: '0',
      outputAmount: '0',
    }));
    const totalPools = pools.length;
    // One path with several pools makes the whole route multi-hop. The paths [a] and [b, c] become
    // three hops of one pool each, while [a] and [b] stay a direct route with two pools.
    return paths.some((path) => path.length > 1)
      ? { type: 'multi-hop', hops: pools.map((pool) => ({ pools: [pool] })), totalPools }
      : { type: 'direct', pools, totalPools };
  }

  private async requestQuote(request: SwapQuoteRequest): Promise<SwapQuote> {
    const { inputTokenId, outputTokenId, userAddress: address } = request;
    // Because of `||`, a tolerance of 0 also becomes the default.
    const slippage = request.slippageTolerance || DEFAULT_SLIPPAGE;
    const client = await this.getClient();
    // `BigInt` throws for a text like "1.5", so the amount has to be a whole number of base units.
    const quote = await client.newQuote({
      fromASAID: inputTokenId,
      toASAID: outputTokenId,
      amount: BigInt(request.amount),
      type: 'fixed-input',
      address,
      maxGroupSize: MAX_SWAP_TRANSACTIONS,
    });
    if (!quote.quote) throw new DeflexApiError('No route found for this swap');
    const group = await composeGroup(client, { quote, address, slippage });
    const input = await this.getTokenById(inputTokenId);
    const output = await this.getTokenById(outputTokenId);
    // An unknown token leaves its side undefined, and with it the rate, but the quote is still
    // returned. With 6 decimals on both sides, selling 2000000 for 500000 is 2 for 0.5, a rate of
    // 0.25. If `sold` is 0, the rate is 0, which avoids a division by zero.
    const sold = input && Number(request.amount) / 10 ** input.decimals;
    const bought = output && Number(quote.quote) / 10 ** output.decimals;
    return {
      outputAmount: String(quote.quote),
      minimumOutputAmount: String(minimumAfterSlippage(quote.quote, slippage)),
      rate: sold === undefined || bought === undefined ? undefined : sold && bought / sold,
      priceImpact: readPriceImpact(quote.userPriceImpact),
      route: this.buildUnifiedRoute(quote),
      ...group,
      usdIn: quote.usdIn,
      usdOut: quote.usdOut,
    };
  }
}

async function createClient(): Promise<DeflexClient> {
  // The library is loaded only when a client is needed. The subclass must therefore be declared
  // inside this function, as its base class doesn't exist earlier.
  const { DeflexClient } = await import('@txnlab/deflex');
  const { algodUrl, port } = getNetworkConfig(NetworkId.ALGORAND_MAINNET);
  class Aggregator extends DeflexClient {
    /**
     * `rethrow` has to run inside the retried function, so that `retryIfLost` sees the converted
     * failure and not the library's own error. The same holds for the method below.
     */
    override fetchQuote(...request: Parameters<DeflexClient['fetchQuote']>) {
      return retryIfLost(() => super.fetchQuote(...request).catch(rethrow));
    }

    override fetchSwapTransactions(...request: Parameters<DeflexClient['fetchSwapTransactions']>) {
      return retryIfLost(() => super.fetchSwapTransactions(...request).catch(rethrow));
    }
  }
  const client = new Aggregator({
    apiKey: swapProviders.deflexApiKey,
    apiBaseUrl: endpoints.deflex,
    algodUri: algodUrl,
    algodPort: port,
    referrerAddress: swapProviders.deflexReferrer,
    feeBps: FEE_BASIS_POINTS,
    autoOptIn: true,
  });
  // The library's own one neither ends nor repeats a request that was lost
  const algodClient = NetworkService.getInstance(NetworkId.ALGORAND_MAINNET).getAlgodClient();
  return Object.assign(client, { algodClient });
}

/**
 * The library makes its own HTTP requests. An error without a status means no response or a truncated one. Errors of the
 * node, which the library also asks, are passed on.
 */
function rethrow(cause: object): never {
  // This check comes first, as an error of the node may have a status too and would then be
  // reported as one of the aggregator.
  if ('response' in cause || cause instanceof RequestFailure) throw cause;
  if ('status' in cause) {
    const { status, data, message } = cause as HTTPError;
    throw new DeflexApiError(readErrorMessage(String(data)) ?? message, status, { cause });
  }
  // Parsing incomplete JSON throws a `SyntaxError`, so a response did arrive, but not all of it.
  const reason = cause instanceof SyntaxError ? 'truncated' : 'noConnection';
  throw new RequestFailure(reason, { cause });
}

/**
 * The client adds opt-ins before the aggregator's transactions, which changes the group id and makes their signatures
 * invalid. `composer.sign` signs these again, and calls our signer for the user's transactions. This only records their
 * indexes, as the user signs them later.
 */
async function composeGroup(
  client: DeflexClient,
  swap: { quote: DeflexQuote; address: string; slippage: number },
): Promise<Pick<SwapQuote, 'unsignedTransactions' | 'signAgain'>> {
  const { bytesToBase64, makeEmptyTransactionSigner } = await loadSdk();
  const userIndexes = new Set<number>();
  // The empty signer returns placeholders without a valid signature, which lets the composer
  // finish without the user's key.
  const signer: TransactionSigner = (group, indexes) => {
    for (const index of indexes) userIndexes.add(index);
    return makeEmptyTransactionSigner()(group, indexes);
  };
  const composer = await client.newSwap({ ...swap, signer });
  // Signing fills `userIndexes`, so it has to be finished before the set is read below.
  const signed = await composer.sign();
  const members = composer.buildGroup();
  // Despite its name, `unsignedTransactions` also holds signed ones. If the user signs 0, 1 and 3
  // of four transactions, those three are encoded unsigned, and number 2 is taken from the
  // composer's signed result.
  return {
    unsignedTransactions: members.map(({ txn }, i) =>
      bytesToBase64(userIndexes.has(i) ? txn.toByte() : signed[i]!),
    ),
    // The index selects both the signer in `members` and the transaction in the given group, so a
    // changed group must keep these transactions at their old positions. One index is asked for,
    // hence the first result.
    signAgain: async (group, index) => (await members[index]!.signer(group, [index]))[0],
  };
}

async function readAsaList(): Promise<SwapToken[]> {
  const url = `${endpoints.asaList}/assets.json`;
  // Parsing is part of the retried function, so that a truncated list is requested again.
  const list = await retryIfLost(async () => {
    const { ok, status, text } = await fetchText({ url, headers: {}, timeout: TIMEOUT_MS });
    if (!ok) throw new DeflexApiError(`Failed to fetch Tinyman ASA list: ${status}`, status);
    return parseCompleteJson(text) as Record<string, ListedAsset>;
  });
  // The keys of the list are the asset ids, as text. Missing decimals count as 0, and an asset
  // that `readToken` can't use is dropped.
  return Object.entries(list)
    .filter(([, asset]) => !asset.deleted)
    .flatMap(([id, { unit_name: symbol, name, decimals, logo }]) => {
      const listed = { id: parseInt(id, 10), symbol, name, decimals: decimals || 0 };
      const logos = [logo?.png, logo?.svg];
      return readToken({ ...listed, logos, verified: true }, NetworkId.ALGORAND_MAINNET) ?? [];
    });
}
