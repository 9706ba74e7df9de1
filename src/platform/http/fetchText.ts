import { fetchBytes } from './fetchBytes';

export interface TextRequest {
  url: string;
  headers: Record<string, string>;
  /** Milliseconds until the complete response must be there. */
  timeout: number;
  /** See `BytesRequest`. */
  maxBytes?: number;
  /** Makes the request a POST. */
  body?: string;
}

export interface TextResponse {
  ok: boolean;
  status: number;
  statusText: string;
  text: string;
}

/** See `fetchBytes` for the errors. An error status does not throw. */
export async function fetchText({ body, ...request }: TextRequest): Promise<TextResponse> {
  const post = body === undefined ? undefined : { method: 'POST', body };
  const { ok, status, statusText, bytes } = await fetchBytes({ ...request, ...post });
  return { ok, status, statusText, text: new TextDecoder().decode(bytes) };
}
