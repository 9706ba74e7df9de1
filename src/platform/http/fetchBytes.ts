import { RequestFailure } from '@/utils/errors/RequestFailure';
import { announcedLength } from './announcedLength';
import { AnswerTooLong, readUpTo } from './readUpTo';
import { readBody } from './readBody';
import { assertNetworkAllowed } from './offline';

export interface BytesRequest {
  url: string;
  headers?: Record<string, string>;
  method?: string;
  body?: string | Uint8Array<ArrayBuffer>;
  /** Milliseconds, the whole answer included. */
  timeout: number;
  /** How many bytes may come. Without it, more than any service has to say. */
  most?: number;
}

export interface BytesAnswer {
  ok: boolean;
  status: number;
  statusText: string;
  headers: Headers;
  bytes: Uint8Array<ArrayBuffer>;
}

export const LONGEST_ANSWER = 10_000_000;

/**
 * Every request of the wallet ends here. Fails with an `AnswerTooLong`, or with a `RequestFailure` when no whole answer
 * comes in time, and only then.
 */
export async function fetchBytes({
  url,
  timeout,
  most,
  ...init
}: BytesRequest): Promise<BytesAnswer> {
  await assertNetworkAllowed();
  const abort = new AbortController();
  const timer = setTimeout(() => abort.abort(), timeout);
  let hasBegun = false;
  try {
    const response = await fetch(url, { ...init, signal: abort.signal });
    hasBegun = true;
    const { ok, status, statusText, headers } = response;
    const bytes = await Promise.race([
      most ? readUpTo(response, most) : readBody(response, LONGEST_ANSWER),
      whenAborted(abort.signal), // iOS forgets those who wait for an answer that breaks off as it begins
    ]);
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

const whenAborted = (signal: AbortSignal) =>
  new Promise<never>((_, reject) => {
    signal.addEventListener('abort', () => reject(new Error('Aborted')));
  });
