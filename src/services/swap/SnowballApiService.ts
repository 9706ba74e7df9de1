/*
 * Requests quotes and the token list from the swap provider's server. Both go through
 * `makeRequest`, which repeats temporary failures with growing delays and turns the final one into
 * a `SnowballApiError`. Tokens are kept in a `TokenCache`, which calls `readTokens` when its list
 * has expired, while quotes are requested anew each time. The answers are only cast to their
 * types, so callers have to check the fields they depend on.
 */
import { endpoints } from '@/platform/environment';
import { fetchText, type TextResponse } from '@/platform/http/fetchText';
import { parseCompleteJson } from '@/platform/http/truncatedResponses';
import { wait } from '@/utils/async/wait';
import { findCause } from '@/utils/errors/errorCauses';
import { errorMessage } from '@/utils/errors/errorMessage';
import { RequestFailure } from '@/utils/errors/RequestFailure';
import { readErrorMessage } from './readErrorMessage';
import { TokenCache } from './TokenCache';
import type { RoutePool } from './types';

/**
 * Applies to each attempt, not to all of them together.
 */
const TIMEOUT_MS = 10_000;
const RETRIES = 3;
const RETRY_DELAY_MS = 1_000;

export interface SnowballToken {
  id: number;
  symbol: string;
  name: string;
  decimals: number;
  imageUrl?: string;
  logoURI?: string;
  verified?: boolean;
  is_wrapped?: boolean;
}

interface SnowballQuoteRequest {
  inputToken: number;
  outputToken: number;
  amount: string;
  address: string;
  /** A fraction: 0.01 is one percent. */
  slippageTolerance?: number;
}

export interface SnowballRoute {
  type?: string;
  pools?: RoutePool[];
  hops?: { pools?: RoutePool[] }[];
}

/**
 * Everything is optional at the top level, as an answer can be valid JSON and still lack a quote.
 */
interface SnowballQuoteResponse {
  quote?: {
    outputAmount: string;
    minimumOutputAmount: string;
    rate?: number;
    priceImpact?: number;
    tokenValues?: Record<string, number>;
  };
  route?: SnowballRoute;
  unsignedTransactions?: string[];
}

/**
 * The status code is missing if the failure wasn't an HTTP error status, for example after a
 * timeout.
 */
export class SnowballApiError extends Error {
  override readonly name = 'SnowballApiError';

  constructor(
    message: string,
    readonly statusCode?: number,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }
}

/** The HTTP client of the Zun network's swap provider. */
export class SnowballApiService {
  private static instance?: SnowballApiService;

  static getInstance(): SnowballApiService {
    return (this.instance ??= new SnowballApiService());
  }

  private readonly cache = new TokenCache(
    () => this.readTokens(),
    'Failed to fetch tokens from Snowball API:',
  );

  getTokens = () => this.cache.list();
  getTokenById = (id: number) => this.cache.find(id);
  isTokenSwappable = async (id: number) => (await this.cache.find(id)) !== undefined;

  getQuote(request: SnowballQuoteRequest): Promise<SnowballQuoteResponse> {
    return this.makeRequest('/quote', { body: JSON.stringify(request) });
  }

  /** Retries if the server can't be reached or reports an internal error, but not after a timeout. */
  async makeRequest<Reply>(
    path: string,
    options: { body?: string } = {},
    attempt = 0,
  ): Promise<Reply> {
    // Declared outside the `try` block because the `catch` block needs the status.
    let response: TextResponse | undefined;
    try {
      response = await fetchText({
        url: endpoints.snowball + path,
        headers: { 'Content-Type': 'application/json' },
        timeout: TIMEOUT_MS,
        ...options,
      });
      // Thrown inside the `try` block so that an error status takes the same path to a retry as a
      // lost connection.
      if (!response.ok) throw toApiError(response);
      return parseCompleteJson(response.text) as Reply;
    } catch (error) {
      const failure = findCause(error, RequestFailure)?.reason;
      // A known failure reason decides before the status does: a truncated answer with status 200
      // is repeated, a timeout isn't. Without a reason, 503 is repeated and 400 isn't.
      const isTemporary = failure ? failure !== 'timeout' : response && response.status >= 500;
      if (isTemporary && attempt < RETRIES) {
        // Attempts 0, 1 and 2 are followed by delays of 1, 2 and 3 seconds. Attempt 3 is the last,
        // so there are at most four requests.
        await wait(RETRY_DELAY_MS * (attempt + 1));
        return this.makeRequest(path, options, attempt + 1);
      }
      if (error instanceof SnowballApiError) throw error;
      throw new SnowballApiError(errorMessage(error), undefined, { cause: error });
    }
  }

  private async readTokens(): Promise<SnowballToken[]> {
    const { tokens } = await this.makeRequest<{ tokens?: SnowballToken[] }>('/config/tokens');
    // Throwing makes the cache keep its old list, which an empty result would replace.
    if (!Array.isArray(tokens))
      throw new SnowballApiError(
        `Invalid response from Snowball API - expected tokens array, got: ${typeof tokens}`,
      );
    // The server may send ids as text. The cache looks them up as numbers, so "7" has to become 7
    // to be found.
    return tokens.map((token) => ({ ...token, id: parseInt(String(token.id), 10) }));
  }
}

const toApiError = ({ status, statusText, text }: TextResponse) =>
  new SnowballApiError(readErrorMessage(text) ?? `HTTP ${status}: ${statusText}`, status);
