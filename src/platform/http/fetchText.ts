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

/** Fails only when no whole answer comes in time. */
export async function fetchText({ url, headers, timeout, body }: TextRequest): Promise<TextAnswer> {
  const abort = new AbortController();
  const timer = setTimeout(() => abort.abort(), timeout);
  try {
    const post = body === undefined ? undefined : { method: 'POST', body };
    const response = await fetch(url, { ...post, headers, signal: abort.signal });
    const { ok, status, statusText } = response;
    return { ok, status, statusText, text: await response.text() };
  } finally {
    clearTimeout(timer);
  }
}
