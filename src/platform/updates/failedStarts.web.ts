/** In a browser an update contains no code. */
export const recordFailedStart = () => false;
