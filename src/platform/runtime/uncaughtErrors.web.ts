/** A browser's page outlives them. */
export const onUncaughtError = (_listener: (error: unknown) => void) => () => {};
