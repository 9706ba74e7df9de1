import type { BaseHTTPClient, BaseHTTPClientResponse } from 'algosdk';

import { type BytesResponse, type BytesRequest, fetchBytes } from '@/platform/http/fetchBytes';
import { parseJson } from '@/utils/json/parseJson';

export const DEFAULT_TIMEOUT = 30_000;
/** For small responses that the user is waiting for. */
export const SHORT_TIMEOUT = 10_000;

export type RequestLimits = Partial<Pick<BytesRequest, 'timeout' | 'maxBytes'>>;
type Headers = Record<string, string>;
type Query = Record<string, unknown>;

/**
 * Has the Algorand SDK send its requests through `fetchBytes`, so that they fail with the same errors as all others.
 */
export function createHttpClient(server: string, headers: Headers): BaseHTTPClient {
  async function request(
    path: string,
    query: Query | undefined,
    { headers: more, ...init }: Omit<BytesRequest, 'url' | keyof RequestLimits>,
    options?: RequestLimits,
  ): Promise<BaseHTTPClientResponse> {
    const url = new URL(server.replace(/\/$/, '') + path);
    for (const [name, value] of Object.entries(query ?? {}))
      url.searchParams.set(name, String(value));
    const received = await fetchBytes({
      url: url.toString(),
      headers: { ...headers, ...more },
      timeout: options?.timeout ?? DEFAULT_TIMEOUT,
      maxBytes: options?.maxBytes,
      ...init,
    });
    const { ok, status, bytes: body } = received;
    const response = { status, body, headers: Object.fromEntries(received.headers) };
    if (!ok) throw Object.assign(new Error(describeError(received)), { response });
    return response;
  }

  const send =
    (method: string): BaseHTTPClient['delete'] =>
    (path, data, query, more, options) =>
      request(path, query, { method, body: data as BytesRequest['body'], headers: more }, options);
  return {
    get: (path, query, more, options) => request(path, query, { headers: more }, options),
    post: send('POST'),
    delete: send('DELETE'),
  };
}

function describeError({ status, statusText, bytes }: BytesResponse): string {
  const reason = parseJson(new TextDecoder().decode(bytes), ({ message }: { message: unknown }) =>
    typeof message === 'string' ? `: ${message}` : '',
  );
  return `Network request error. Received status ${status} (${statusText})${reason ?? ''}`;
}
