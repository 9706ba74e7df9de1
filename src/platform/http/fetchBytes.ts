import { RequestFailure } from '@/utils/errors/RequestFailure';
import { minimumLength } from './minimumLength';
import { ResponseTooLarge, readBodyUpTo } from './readBodyUpTo';
import { readBody } from './readBody';
import { assertNetworkAllowed } from './offline';
import { reportRequest } from './reconnections';

export interface BytesRequest {
  url: string;
  headers?: Record<string, string>;
  method?: string;
  body?: string | Uint8Array<ArrayBuffer>;
  /** Milliseconds until the complete response must be there. */
  timeout: number;
  /** The largest accepted response. The default is more than any service should send. */
  maxBytes?: number;
  /** Set if another service is asked after a failure. Only that one's then shows that the connection is lost. */
  hasFallback?: boolean;
}

export interface BytesResponse {
  ok: boolean;
  status: number;
  statusText: string;
  headers: Headers;
  bytes: Uint8Array<ArrayBuffer>;
}

export const MAX_RESPONSE_BYTES = 10_000_000;

/**
 * Sends every request of the wallet. Throws `ResponseTooLarge`, or a `RequestFailure` when no complete response
 * arrives in time. An error status does not throw.
 */
export async function fetchBytes({
  url,
  timeout,
  maxBytes,
  hasFallback,
  ...init
}: BytesRequest): Promise<BytesResponse> {
  await assertNetworkAllowed();
  const abort = new AbortController();
  const timer = setTimeout(() => abort.abort(), timeout);
  let hasHeaders = false;
  try {
    const response = await fetch(url, { ...init, signal: abort.signal });
    hasHeaders = true;
    reportRequest(true);
    const { ok, status, statusText, headers } = response;
    const bytes = await Promise.race([
      maxBytes ? readBodyUpTo(response, maxBytes) : readBody(response, MAX_RESPONSE_BYTES),
      whenAborted(abort.signal), // on iOS the body may never settle when the connection breaks right after the headers
    ]);
    // On Android an interrupted or aborted response looks complete
    const minimum = init.method === 'HEAD' ? 0 : minimumLength(headers);
    if (abort.signal.aborted || bytes.length < minimum) throw new Error(`${bytes.length} bytes`);
    return { ok, status, statusText, headers, bytes };
  } catch (cause) {
    if (cause instanceof ResponseTooLarge) {
      abort.abort();
      throw cause;
    }
    if (!hasHeaders && !hasFallback) reportRequest(false);
    const reason = abort.signal.aborted ? 'timeout' : hasHeaders ? 'truncated' : 'noConnection';
    throw new RequestFailure(reason, { cause });
  } finally {
    clearTimeout(timer);
  }
}

const whenAborted = (signal: AbortSignal) =>
  new Promise<never>((_, reject) => {
    signal.addEventListener('abort', () => reject(new Error('Aborted')));
  });
