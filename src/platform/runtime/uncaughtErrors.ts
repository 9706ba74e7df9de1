/**
 * Calls the listener for every uncaught error, for example in a timer. React Native itself would close the app or, on
 * Android, leave an empty screen. Returns a function that restores that.
 */
export function onUncaughtError(listener: (error: unknown) => void): () => void {
  const report = ErrorUtils.getGlobalHandler();
  ErrorUtils.setGlobalHandler((error, isFatal) => {
    if (isFatal && !__DEV__) console.error('Uncaught error:', error);
    else report(error, isFatal); // shows the red box in development
    if (isFatal) listener(error);
  });
  return () => ErrorUtils.setGlobalHandler(report);
}
