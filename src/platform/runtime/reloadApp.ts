import { reloadAppAsync } from 'expo';

/** Restarts the JavaScript code, which clears everything in memory. */
export const reloadApp = (): Promise<void> => reloadAppAsync();
