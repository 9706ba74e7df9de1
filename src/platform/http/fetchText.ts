import { fetchBytes } from './fetchBytes';

export interface TextRequest {
  url: string;
  headers: Record<string, string>;
  /** Milliseconds, the whole answer included. */
  timeout: number;
  /** With one, the request is a POST. */
  body?: string;
}

export interface TextAnswer {
  ok: boolean;
  status: number;
  statusText: string;
  text: string;
}

/** Fails with a `RequestFailure`, and only when no whole answer comes in time. */
export async function fetchText({ body, ...request }: TextRequest): Promise<TextAnswer> {
  const post = body === undefined ? undefined : { method: 'POST', body };
  const { ok, status, statusText, bytes } = await fetchBytes({ ...request, ...post });
  return { ok, status, statusText, text: new TextDecoder().decode(bytes) };
}
