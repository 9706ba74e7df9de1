import type { BaseHTTPClient, BaseHTTPClientResponse } from 'algosdk';

import { type BytesResponse, type BytesRequest, fetchBytes } from '@/platform/http/fetchBytes';
import { parseJson } from '@/utils/json/parseJson';

export const DEFAULT_TIMEOUT = 30_000;
/** For small answers that somebody is waiting for. */
export const SHORT_TIMEOUT = 10_000;

type Headers = Record<string, string>;
type Query = Record<string, unknown>;

/** Makes the client library's requests as the wallet makes all others, so that their failures are told alike. */
export function createHttpClient(server: string, headers: Headers): BaseHTTPClient {
  async function ask(
    path: string,
    query: Query | undefined,
    { headers: more, ...request }: Omit<BytesRequest, 'url' | 'timeout'>,
    options?: { timeout?: number },
  ): Promise<BaseHTTPClientResponse> {
    const address = new URL(server.replace(/\/$/, '') + path);
    for (const [name, value] of Object.entries(query ?? {}))
      address.searchParams.set(name, String(value));
    const answer = await fetchBytes({
      url: address.toString(),
      headers: { ...headers, ...more },
      timeout: options?.timeout ?? DEFAULT_TIMEOUT,
      ...request,
    });
    const { ok, status, bytes: body } = answer;
    const response = { status, body, headers: Object.fromEntries(answer.headers) };
    if (!ok) throw Object.assign(new Error(describe(answer)), { response });
    return response;
  }

  const send =
    (method: string): BaseHTTPClient['delete'] =>
    (path, data, query, more, options) =>
      ask(path, query, { method, body: data as BytesRequest['body'], headers: more }, options);
  return {
    get: (path, query, more, options) => ask(path, query, { headers: more }, options),
    post: send('POST'),
    delete: send('DELETE'),
  };
}

/** With what the server says of it, if it does. */
function describe({ status, statusText, bytes }: BytesResponse): string {
  const said = parseJson(new TextDecoder().decode(bytes), ({ message }: { message: unknown }) =>
    typeof message === 'string' ? `: ${message}` : '',
  );
  return `Network request error. Received status ${status} (${statusText})${said ?? ''}`;
}
