import type { Transaction } from 'algosdk';

/** Amounts are strings of decimal digits in base units, as in the providers' APIs. */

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
  /** Whole output tokens for one whole input token. Absent if their decimals are unknown. */
  rate?: number;
  /** Percent. Absent if the provider gives none. */
  priceImpact?: number;
  route: SwapRoute;
  /** The group in Base64. The transactions of other accounts may already be signed. */
  unsignedTransactions: string[];
  /** Signs the provider's transaction at this index again, after others were added to the group. */
  signAgain?: (group: Transaction[], index: number) => Promise<Uint8Array | undefined>;
  /** The price of one whole token in USD, by token id. */
  tokenValues?: Record<string, number>;
  /** The value of the whole input and of the expected output in USD. */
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
  /** "0" if the provider gives no amounts. */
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

/** Only `getQuote` rejects, with an error message for the user. */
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

/** The network has an equal swap, which this phone or another one with the same keys has just made. */
export class EqualSwapError extends SwapServiceError {
  override readonly name = 'EqualSwapError';
}
