import { errorMessage } from '../../utils/errorMessage';

/** Passes a failure on as "<what failed>: <its message>", the failure itself as its cause. */
export async function naming<T>(failure: string, work: () => Promise<T>): Promise<T> {
  try {
    return await work();
  } catch (error) {
    const message = errorMessage(error);
    if (message.startsWith(`${failure}: `)) throw error; // once is enough
    throw new Error(`${failure}: ${message}`, { cause: error });
  }
}
