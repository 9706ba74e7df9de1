import type { Transaction } from 'algosdk';

/** Amounts are base units as decimal digits, the form in which providers send and take them. */

export interface SwapToken {
  /** The ASA id, the contract id of an ARC-200 token, or 0 for the network's coin. */
  id: number;
  symbol: string;
  name: string;
  decimals: number;
  logoUrl?: string;
  verified?: boolean;
}

export interface SwapQuoteRequest {
  inputTokenId: number;
  outputTokenId: number;
  amount: string;
  userAddress: string;
  /** Percent. */
  slippageTolerance?: number;
}

export interface SwapQuote {
  outputAmount: string;
  minimumOutputAmount: string;
  /** Whole output tokens for one whole input token; absent when their decimals are not known. */
  rate?: number;
  /** Percent. */
  priceImpact: number;
  route: SwapRoute;
  /** The group in its order, base64. Those that are not the user's may be signed already. */
  unsignedTransactions: string[];
  /** Signs the provider's member at that place anew, after something was added to the group. */
  signAgain?: (group: Transaction[], place: number) => Promise<Uint8Array | undefined>;
  /** USD for one whole token, by its id. */
  tokenValues?: Record<string, number>;
  /** USD for the whole input and for the whole expected output. */
  usdIn?: number;
  usdOut?: number;
}

export interface SwapRoute {
  type: 'direct' | 'multi-hop';
  pools?: RoutePool[];
  hops?: RouteHop[];
  totalPools: number;
}

export interface RoutePool {
  poolId: string;
  dex: string;
  /** "0" where the provider tells no amounts. */
  inputAmount: string;
  outputAmount: string;
}

export interface RouteHop {
  pools: RoutePool[];
  inputToken?: SwapToken;
  outputToken?: SwapToken;
}

export interface SwapProviderInfo {
  name: 'SnowballSwap' | 'Deflex';
  url: string;
  provider: 'snowball' | 'deflex';
}

/** Only `getQuote` fails, and in words for the user. */
export interface SwapProvider {
  getTokens(): Promise<SwapToken[]>;
  getQuote(request: SwapQuoteRequest): Promise<SwapQuote>;
  isTokenSwappable(tokenId: number): Promise<boolean>;
  getTokenById(tokenId: number): Promise<SwapToken | undefined>;
}

export class SwapServiceError extends Error {
  override readonly name: string = 'SwapServiceError';

  constructor(
    message: string,
    readonly provider?: string,
    readonly statusCode?: number,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }
}
