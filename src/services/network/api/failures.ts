import { errorMessage } from '@/utils/errors/errorMessage';
import { isValidAddress } from '@/utils/codecs/address';

/** Logs a failure and passes it on as "<failure>: <its message>". */
export async function logAndRethrow<T>(
  log: string,
  failure: string,
  work: () => Promise<T>,
): Promise<T> {
  try {
    return await work();
  } catch (error) {
    console.error(log, error);
    throw new Error(`${failure}: ${errorMessage(error)}`, { cause: error });
  }
}

export function assertAddress(address: string): void {
  if (!isValidAddress(address)) throw new Error('Invalid Algorand address');
}

/** The status of an HTTP error response. Undefined when there was no response. */
export function statusOf(error: unknown): number | undefined {
  return (error as { response?: { status?: number } } | undefined)?.response?.status;
}

/** True for statuses after which the same request may succeed later. Public nodes end a day's quota with 403. */
export function isOverloaded(error: unknown): boolean {
  const status = statusOf(error) ?? 0;
  return status >= 500 || [403, 408, 429].includes(status);
}

/** For `catch`, where a 404 means that something doesn't exist. */
export function ignoreNotFound(error: unknown): undefined {
  if (statusOf(error) !== 404) throw error;
}
