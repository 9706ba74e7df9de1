import { errorMessage } from './errorMessage';

type ErrorClass = new (message: string, options: ErrorOptions) => Error;

/** Passes a failure on as "<what failed>: <its message>", the failure itself as its cause. */
export async function withErrorContext<T>(
  failure: string,
  work: () => Promise<T>,
  Failure: ErrorClass = Error,
): Promise<T> {
  try {
    return await work();
  } catch (cause) {
    const message = errorMessage(cause);
    if (message.startsWith(`${failure}: `)) throw cause; // once is enough
    throw new Failure(`${failure}: ${message}`, { cause });
  }
}
