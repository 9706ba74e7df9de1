import { RequestFailure } from '@/utils/errors/RequestFailure';
import { announcedLength } from './announcedLength';
import { AnswerTooLong, readUpTo } from './readUpTo';
import { requireNetwork } from './offline';

export interface BytesRequest {
  url: string;
  headers?: Record<string, string>;
  method?: string;
  body?: string | Uint8Array<ArrayBuffer>;
  /** Milliseconds, the whole answer included. */
  timeout: number;
  /** How many bytes may come at most: then it fails with `AnswerTooLong`. */
  most?: number;
}

export interface BytesAnswer {
  ok: boolean;
  status: number;
  statusText: string;
  headers: Headers;
  bytes: Uint8Array<ArrayBuffer>;
}

/** Every request of the wallet ends here. Fails with a `RequestFailure`, and only when no whole answer comes in time. */
export async function fetchBytes({
  url,
  timeout,
  most = Infinity,
  ...init
}: BytesRequest): Promise<BytesAnswer> {
  await requireNetwork();
  const abort = new AbortController();
  const timer = setTimeout(() => abort.abort(), timeout);
  let hasBegun = false;
  try {
    const response = await fetch(url, { ...init, signal: abort.signal });
    hasBegun = true;
    const { ok, status, statusText, headers } = response;
    const bytes =
      most === Infinity
        ? new Uint8Array(await response.arrayBuffer())
        : await readUpTo(response, most);
    // Android gives what has come by then for a whole answer, also of a request that was given up
    const expected = init.method === 'HEAD' ? 0 : announcedLength(headers);
    if (abort.signal.aborted || bytes.length < expected) throw new Error(`${bytes.length} bytes`);
    return { ok, status, statusText, headers, bytes };
  } catch (cause) {
    if (cause instanceof AnswerTooLong) {
      abort.abort();
      throw cause;
    }
    const reason = abort.signal.aborted ? 'noAnswer' : hasBegun ? 'cutShort' : 'noConnection';
    throw new RequestFailure(reason, { cause });
  } finally {
    clearTimeout(timer);
  }
}
