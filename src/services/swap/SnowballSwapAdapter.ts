/*
 * Translates between the app's swap types and those of the provider's client. Requests are renamed
 * and their units converted, and answers are checked and brought into the common form before they
 * are returned. Tokens pass through `toSwapToken` and routes through `toSwapRoute`, so values of
 * unexpected types are handled in one place. Caching and retries are left to the client.
 */
import { NetworkId } from '@/services/network/networks';
import { isBaseUnits } from '@/utils/numbers/parseBaseUnits';
import { readPriceImpact } from './readPriceImpact';
import { readToken } from './readToken';
import { SnowballApiService, type SnowballRoute, type SnowballToken } from './SnowballApiService';
import {
  SwapServiceError,
  type RoutePool,
  type SwapProvider,
  type SwapQuote,
  type SwapQuoteRequest,
  type SwapRoute,
  type SwapToken,
} from './types';

/** The provider for the Zun network. */
export class SnowballSwapAdapter implements SwapProvider {
  /**
   * By default the shared client is used, and with it the shared token cache.
   */
  constructor(private readonly client = SnowballApiService.getInstance()) {}

  async getTokens(): Promise<SwapToken[]> {
    const tokens = await this.client.getTokens();
    return tokens.filter((token) => !token.is_wrapped).flatMap((token) => toSwapToken(token) ?? []);
  }

  async getQuote(request: SwapQuoteRequest): Promise<SwapQuote> {
    const { slippageTolerance } = request;
    // The app's tolerance is in percent and the provider's a fraction, so 1 becomes 0.01. A
    // tolerance of 0 or none is passed as undefined, which JSON leaves out of the request.
    const { quote, route, unsignedTransactions } = await this.client.getQuote({
      inputToken: request.inputTokenId,
      outputToken: request.outputTokenId,
      amount: request.amount,
      address: request.userAddress,
      slippageTolerance: slippageTolerance ? slippageTolerance / 100 : undefined,
    });
    // The amounts may arrive as numbers or text, so they are checked here and converted to strings
    // below. Without a quote both are undefined.
    const amounts = [quote?.outputAmount, quote?.minimumOutputAmount];
    const hasAmounts = amounts.every(isBaseUnits);
    // An empty list of transactions is accepted; only a value that is no array is refused.
    if (!quote || !hasAmounts || !Array.isArray(unsignedTransactions))
      throw new SwapServiceError('The swap provider answered without a quote', 'snowball');
    return {
      outputAmount: String(quote.outputAmount),
      minimumOutputAmount: String(quote.minimumOutputAmount),
      rate: quote.rate,
      priceImpact: readPriceImpact(quote.priceImpact),
      tokenValues: quote.tokenValues,
      route: toSwapRoute(route ?? {}),
      unsignedTransactions,
    };
  }

  isTokenSwappable(tokenId: number): Promise<boolean> {
    return this.client.isTokenSwappable(tokenId);
  }

  /** Also finds wrapped tokens, which `getTokens` leaves out. */
  async getTokenById(tokenId: number): Promise<SwapToken | undefined> {
    const token = await this.client.getTokenById(tokenId);
    return token && toSwapToken(token);
  }
}

/**
 * Merges the two logo fields into one list, with `imageUrl` first. The result is undefined if
 * `readToken` refuses the token.
 */
const toSwapToken = ({ imageUrl, logoURI, ...token }: SnowballToken) =>
  readToken({ ...token, logos: [imageUrl, logoURI] }, NetworkId.ZUN_MAINNET);

/**
 * A route stays multi-hop only if it has at least one hop, and otherwise becomes direct. Two hops
 * with 2 and 1 pools give a `totalPools` of 3.
 */
function toSwapRoute({ type, pools, hops }: SnowballRoute): SwapRoute {
  const inHops = (hops ?? []).map((hop) => ({ pools: toPools(hop.pools) }));
  const direct = toPools(pools);
  const totalPools = (type === 'direct' ? direct : inHops.flatMap((hop) => hop.pools)).length;
  return type === 'multi-hop' && hops?.length
    ? { type, hops: inHops, totalPools }
    : { type: 'direct', pools: direct, totalPools };
}

/**
 * `??` replaces only null and undefined, so a pool id of 0 becomes "0" and not "unknown".
 */
const toPools = (pools?: RoutePool[]): RoutePool[] =>
  (pools ?? []).map(({ poolId, dex, inputAmount, outputAmount }) => ({
    poolId: String(poolId ?? 'unknown'),
    dex: String(dex ?? 'unknown'),
    inputAmount: String(inputAmount ?? 0),
    outputAmount: String(outputAmount ?? 0),
  }));
