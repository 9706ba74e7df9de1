type Listener = (error: unknown) => boolean | void;

const listeners = new Set<Listener>();
let report: ReturnType<typeof ErrorUtils.getGlobalHandler>;

/**
 * Calls the newest listener for every uncaught error, for example in a timer. React Native closes the app only if the
 * listener returns `false`. Returns a function that stops listening: on Android, a window that closes may do so after the
 * next one has begun to listen.
 */
export function onUncaughtError(listener: Listener): () => void {
  const current = ErrorUtils.getGlobalHandler();
  if (current !== handle) report = current;
  ErrorUtils.setGlobalHandler(handle);
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
    if (listeners.size === 0) ErrorUtils.setGlobalHandler(report);
  };
}

function handle(error: unknown, isFatal?: boolean): void {
  const isHandled = isFatal && [...listeners].at(-1)?.(error) !== false;
  if (isHandled && !__DEV__) console.error('Uncaught error:', error);
  else report(error, isFatal); // shows the red box in development
}

/** Runs the work, but reports its uncaught errors only when the returned function is called. */
export function holdUncaughtErrors(work: () => void): () => void {
  const errors: unknown[] = [];
  const stop = onUncaughtError((error) => void errors.push(error));
  work();
  stop();
  return () => errors.forEach((error) => ErrorUtils.getGlobalHandler()(error, true));
}
