/* eslint-disable @typescript-eslint/no-require-imports -- loaded only when a start has failed */

/**
 * How many failed starts `expo-updates` needs to roll back. Two, if the app had reloaded to run the update: the first
 * failure then closes the app, and the next start rolls back.
 */
const STARTS_TO_ROLL_BACK = 2;

/**
 * Records that the app failed before it rendered anything. Returns whether `expo-updates` rolls back to the previous
 * code if the error stays uncaught. It can't for the installed code, nor for an update that has already worked once.
 */
export function recordFailedStart(): boolean {
  try {
    const { updateService }: typeof import('./updateService') = require('./updateService');
    const update = updateService.running();
    if (!update) return false;
    const {
      SQLiteStorage,
    }: typeof import('expo-sqlite/kv-store') = require('expo-sqlite/kv-store');
    const failedStarts = new SQLiteStorage('failedStarts.db');
    const count = Number(failedStarts.getItemSync(update.id)) + 1;
    failedStarts.setItemSync(update.id, String(count));
    return count <= STARTS_TO_ROLL_BACK;
  } catch {
    return false; // without a record the app might close at every start
  }
}
