import { RequestFailure } from '@/utils/errors/RequestFailure';

/**
 * Parses the JSON of a response. Invalid JSON that starts correctly counts as truncated, because Android reports
 * neither a broken connection nor the length of a compressed response.
 */
export function parseCompleteJson(
  text: string,
  parse: (json: string) => unknown = JSON.parse,
): unknown {
  try {
    return parse(text);
  } catch (cause) {
    if (!/^\s*[[{]/.test(text)) throw cause;
    throw new RequestFailure('truncated', { cause });
  }
}

/** Repeats the request once if its response was truncated. Only for requests that are safe to repeat. */
export async function retryIfTruncated<T>(request: () => Promise<T>): Promise<T> {
  try {
    return await request();
  } catch (error) {
    if (!(error instanceof RequestFailure && error.reason === 'truncated')) throw error;
    return request();
  }
}
