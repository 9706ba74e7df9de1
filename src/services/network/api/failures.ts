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

/** The HTTP status with which a node or indexer refused; nothing when no answer came. */
export function statusOf(error: unknown): number | undefined {
  return (error as { response?: { status?: number } } | undefined)?.response?.status;
}

/** "Request timeout", "too many requests" and a server's own trouble say nothing about what was asked. */
export function isOverloaded(error: unknown): boolean {
  const status = statusOf(error) ?? 0;
  return status >= 500 || status === 408 || status === 429;
}
