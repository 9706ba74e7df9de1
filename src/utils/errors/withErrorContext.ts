import { errorMessage } from './errorMessage';

type ErrorClass = new (message: string, options: ErrorOptions) => Error;

/** Rethrows an error of the work as "<failure>: <its message>", with the original error as its cause. */
export async function withErrorContext<T>(
  failure: string,
  work: () => Promise<T>,
  Failure: ErrorClass = Error,
): Promise<T> {
  try {
    return await work();
  } catch (cause) {
    const message = errorMessage(cause);
    if (message.startsWith(`${failure}: `)) throw cause; // a nested call has added the context already
    throw new Failure(`${failure}: ${message}`, { cause });
  }
}
