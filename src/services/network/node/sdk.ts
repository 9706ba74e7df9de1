import type * as Sdk from 'algosdk';

import { MAX_RESPONSE_BYTES } from '@/platform/http/fetchBytes';
import { ResponseTooLarge } from '@/platform/http/readBodyUpTo';
import { parseCompleteJson, retryIfLost } from '@/platform/http/truncatedResponses';
import { statusOf } from '@/services/network/api/failures';
import { RequestFailure } from '@/utils/errors/RequestFailure';
import { parseJsonExact } from '@/utils/json/parseJsonExact';
import type { RequestLimits } from './httpClient';

/** The node responds only when the next round is there, or after a minute. */
const NEXT_ROUND_TIMEOUT = 90_000;

/** Loaded on demand: the Algorand SDK is large, and nothing before the first balance needs it. */
export const loadSdk: () => Promise<typeof Sdk> = loadOnce(() => import('algosdk'));

type Call = [name: string, args: unknown[]];
type Request = Record<string, (...args: unknown[]) => unknown>;

/**
 * An SDK client that is created only when a request is sent. SDK requests are chains of calls that end in `do` or
 * `doRaw`, so the proxy records the calls until then and replays them on the real client.
 */
export const createLazyClient = <T extends object>(open: () => Promise<T>): T =>
  recordCalls(loadOnce(open), []);

function recordCalls<T extends object>(open: () => Promise<T>, chain: Call[]): T {
  return new Proxy({} as T, {
    get(_, name) {
      if (typeof name === 'symbol' || name === 'then') return undefined; // or `await` would treat it as a promise
      return (...args: unknown[]) =>
        name === 'do' || name === 'doRaw'
          ? send(open, chain, name, args)
          : recordCalls(open, [...chain, [name, args]]);
    },
  });
}

async function send(
  open: () => Promise<object>,
  chain: Call[],
  method: 'do' | 'doRaw',
  [headers, options]: unknown[],
): Promise<unknown> {
  const client = (await open()) as Request;
  const request = chain.reduce((target, [name, args]) => target[name]!(...args) as Request, client);
  const [firstCall] = chain[0] ?? [];
  const defaults = firstCall === 'statusAfterBlock' ? { timeout: NEXT_ROUND_TIMEOUT } : undefined;
  const attempt = async () => {
    try {
      const answer = await request[method]!(headers, { ...defaults, ...(options as object) });
      if (method === 'do' && isBlank(answer as object)) throw new Error('Not a node’s answer');
      return answer;
    } catch (error) {
      const isExplained = error instanceof RequestFailure || error instanceof ResponseTooLarge;
      if (isExplained || statusOf(error)) throw error;
      throw new RequestFailure('truncated', { cause: error }); // the SDK could not parse the response
    }
  };
  // Never submits a transaction twice by itself: the caller decides about that
  return method === 'do' && firstCall !== 'sendRawTransaction' ? retryIfLost(attempt) : attempt();
}

/**
 * The SDK fills in what is missing, so it accepts any JSON, also that of a gateway that answers in a server's place. It always
 * adds `lastValid` to the parameters of transactions.
 */
const isBlank = ({ lastValid, ...answer }: { lastValid?: unknown }) =>
  Object.values(answer).every((value) => !value || (value as unknown[]).length === 0);

/**
 * For lists that strangers can fill. Otherwise a phone downloads even the largest response to its end, and the time is over
 * before it is known to be too large. Half as much as usual, so that it is known in time on a slow connection too. Only a
 * single row may be as long as any response, as nothing shorter could be asked for.
 */
export const limitsForList = (rows: number): RequestLimits => ({
  maxBytes: rows > 1 ? MAX_RESPONSE_BYTES / 2 : MAX_RESPONSE_BYTES,
});

/** Skips the SDK's own decoding, which would block a slow phone for too long when the response is long. */
export const requestRawJson = <T>(
  request: { doRaw(headers?: undefined, options?: object): Promise<Uint8Array> },
  options?: RequestLimits,
): Promise<T> =>
  retryIfLost(async () => {
    const text = new TextDecoder().decode(await request.doRaw(undefined, options));
    return parseCompleteJson(text, parseJsonExact) as T;
  });

/**
 * Calls `request` with a maximum number of rows, and with an eighth if the response is too large: anybody can send huge
 * transactions to an account, so that its history would no longer load. Each refused response costs a phone seconds.
 */
export async function withFewerRowsIfTooLarge<T>(
  limit: number,
  request: (limit: number) => Promise<T>,
): Promise<T> {
  try {
    return await request(limit);
  } catch (error) {
    if (!(error instanceof ResponseTooLarge) || limit <= 1) throw error;
    return withFewerRowsIfTooLarge(Math.ceil(limit / 8), request);
  }
}

/** Calls `load` once and shares the result. After a failure the next call tries again. */
function loadOnce<T>(load: () => Promise<T>): () => Promise<T> {
  let loading: Promise<T> | undefined;
  return () =>
    (loading ??= load().catch((error) => {
      loading = undefined;
      throw error;
    }));
}
