import { withTimeLimit } from './withTimeLimit';

/** The user doesn't wait longer for what the network could add. */
const MAX_WAIT_MS = 3_000;

/** Undefined if it fails or takes too long. */
export const unlessSlow = <T>(reading: Promise<T>): Promise<T | undefined> =>
  withTimeLimit(
    reading.catch(() => undefined),
    MAX_WAIT_MS,
  );
