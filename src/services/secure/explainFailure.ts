import { errorMessage } from '../../utils/errorMessage';

type ErrorClass = new (message: string, options: ErrorOptions) => Error;

/** Does the work; a failure becomes the given error, "<action>: <what failed>". */
export async function explainFailure<T>(
  Failure: ErrorClass,
  action: string,
  work: () => Promise<T>,
): Promise<T> {
  try {
    return await work();
  } catch (cause) {
    throw new Failure(`${action}: ${errorMessage(cause)}`, { cause });
  }
}

/** Does the work; a failure becomes an error of this message, which names no inner failure. */
export async function replaceFailure<T>(
  Failure: ErrorClass,
  message: string,
  work: () => Promise<T>,
): Promise<T> {
  try {
    return await work();
  } catch (cause) {
    throw new Failure(message, { cause });
  }
}
