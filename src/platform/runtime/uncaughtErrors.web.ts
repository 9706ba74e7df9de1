/** A web page keeps running after an uncaught error. */
export const onUncaughtError = (_listener: (error: unknown) => boolean | void) => () => {};

export function holdUncaughtErrors(work: () => void): () => void {
  work();
  return () => {};
}
