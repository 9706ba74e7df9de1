import { reloadAppAsync } from 'expo';

/** Starts the app's code again from the beginning: nothing held in memory survives. */
export const reloadApp = (): Promise<void> => reloadAppAsync();
