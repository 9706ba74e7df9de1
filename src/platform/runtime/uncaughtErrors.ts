/**
 * Calls the listener for every uncaught error, for example in a timer. React Native closes the app only if the listener
 * returns `false`. Returns a function that stops listening.
 */
export function onUncaughtError(listener: (error: unknown) => boolean | void): () => void {
  const report = ErrorUtils.getGlobalHandler();
  let isListening = true;
  const handle = (error: unknown, isFatal?: boolean) => {
    const isHandled = isListening && isFatal && listener(error) !== false;
    if (isHandled && !__DEV__) console.error('Uncaught error:', error);
    else report(error, isFatal); // shows the red box in development
  };
  ErrorUtils.setGlobalHandler(handle);
  return () => {
    isListening = false;
    // Android may have opened another window of the app, which already listens
    if (ErrorUtils.getGlobalHandler() === handle) ErrorUtils.setGlobalHandler(report);
  };
}

/** Runs the work, but reports its uncaught errors only when the returned function is called. */
export function holdUncaughtErrors(work: () => void): () => void {
  const errors: unknown[] = [];
  const stop = onUncaughtError((error) => void errors.push(error));
  work();
  stop();
  return () => errors.forEach((error) => ErrorUtils.getGlobalHandler()(error, true));
}
