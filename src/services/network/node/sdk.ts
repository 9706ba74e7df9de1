import type * as Sdk from 'algosdk';

import { parseCompleteJson, retryIfTruncated } from '@/platform/http/truncatedResponses';
import { statusOf } from '@/services/network/api/failures';
import { RequestFailure } from '@/utils/errors/RequestFailure';
import { parseJsonExact } from '@/utils/json/parseJsonExact';

/** The node makes a caller wait up to a minute for the next round. */
const NEXT_ROUND_TIMEOUT = 90_000;

/** The client library is large, and nothing before the first balance needs it. */
export const loadSdk: () => Promise<typeof Sdk> = loadOnce(() => import('algosdk'));

type Call = [name: string, args: unknown[]];
type Request = Record<string, (...args: unknown[]) => unknown>;

/**
 * A client of the library that opens only when a request is sent. Its requests are chains of calls that end in
 * `do` or `doRaw`, so the chain is kept until then and played on the real client.
 */
export const createLazyClient = <T extends object>(open: () => Promise<T>): T =>
  recordCalls(loadOnce(open), []);

function recordCalls<T extends object>(open: () => Promise<T>, chain: Call[]): T {
  return new Proxy({} as T, {
    get(_, name) {
      if (typeof name === 'symbol' || name === 'then') return undefined; // `await` must not take it for a promise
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
  const [kind] = chain[0] ?? [];
  const limit = kind === 'statusAfterBlock' ? { timeout: NEXT_ROUND_TIMEOUT } : undefined;
  const ask = async () => {
    try {
      return await request[method]!(headers, { ...limit, ...(options as object) });
    } catch (error) {
      if (error instanceof RequestFailure || statusOf(error)) throw error;
      throw new RequestFailure('truncated', { cause: error }); // what came can't be read
    }
  };
  // Whether a transaction is sent again is decided by whoever keeps its journal
  return method === 'do' && kind !== 'sendRawTransaction' ? retryIfTruncated(ask) : ask();
}

/** The library's own reading of long records would stop a slow phone for too long. */
export const requestRawJson = <T>(
  request: { doRaw(headers?: undefined, options?: object): Promise<Uint8Array> },
  options?: { timeout: number },
): Promise<T> =>
  retryIfTruncated(async () => {
    const text = new TextDecoder().decode(await request.doRaw(undefined, options));
    return parseCompleteJson(text, parseJsonExact) as T;
  });

/** For all who ask, until it fails. */
function loadOnce<T>(open: () => Promise<T>): () => Promise<T> {
  let opened: Promise<T> | undefined;
  return () =>
    (opened ??= open().catch((error) => {
      opened = undefined;
      throw error;
    }));
}
