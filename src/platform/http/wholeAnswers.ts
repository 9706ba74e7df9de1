import { RequestFailure } from '@/utils/errors/RequestFailure';

/**
 * The JSON of an answer. One that begins as JSON and doesn't end was cut short: Android doesn't tell when a connection
 * breaks, and of a compressed answer nobody knows the length.
 */
export function parseCompleteJson(
  text: string,
  parse: (json: string) => unknown = JSON.parse,
): unknown {
  try {
    return parse(text);
  } catch (cause) {
    if (!/^\s*[[{]/.test(text)) throw cause;
    throw new RequestFailure('cutShort', { cause });
  }
}

/** Asks once more when the answer broke off. Not for what must not be asked twice. */
export async function retryIfTruncated<T>(ask: () => Promise<T>): Promise<T> {
  try {
    return await ask();
  } catch (error) {
    if (!(error instanceof RequestFailure && error.reason === 'cutShort')) throw error;
    return ask();
  }
}
