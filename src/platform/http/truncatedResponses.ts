import { wait } from '@/utils/async/wait';
import { RequestFailure, type RequestFailureReason } from '@/utils/errors/RequestFailure';
import { isConnectionLost } from './reconnections';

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

/** In ms. A phone that has lost a connection needs a moment to find another one. */
const PAUSE = 500;

/** Repeats the request once if its response was truncated. Only for requests that are safe to repeat. */
export const retryIfTruncated = <T>(request: () => Promise<T>): Promise<T> =>
  retryOnce(request, ['truncated']);

/**
 * The same if there was no response because the connection broke, which happens all the time on the way. Without a
 * network, only the first request is repeated. After a timeout none is, as the user has waited long enough.
 */
export const retryIfLost = <T>(request: () => Promise<T>): Promise<T> =>
  retryOnce(request, isConnectionLost() ? ['truncated'] : ['truncated', 'noConnection']);

async function retryOnce<T>(
  request: () => Promise<T>,
  reasons: RequestFailureReason[],
): Promise<T> {
  try {
    return await request();
  } catch (error) {
    if (!(error instanceof RequestFailure && reasons.includes(error.reason))) throw error;
    if (error.reason === 'noConnection') await wait(PAUSE);
    return request();
  }
}
