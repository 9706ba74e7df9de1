/**
 * Calls the listener with every error that nobody caught, be it in a timer or an event. React Native would end the app
 * there, and on Android leave an empty screen. Gives what ends that.
 */
export function onUncaughtError(listener: (error: unknown) => void): () => void {
  const report = ErrorUtils.getGlobalHandler();
  ErrorUtils.setGlobalHandler((error, isFatal) => {
    if (isFatal && !__DEV__) console.error('Nobody caught an error:', error);
    else report(error, isFatal); // a developer gets the red box as well
    if (isFatal) listener(error);
  });
  return () => ErrorUtils.setGlobalHandler(report);
}
