import { Paths } from 'expo-file-system';

import { StorageFull } from '@/utils/errors/StorageFull';

/** What SQLite, Android and iPhones say. A folder that the user has chosen can be on another storage than the app. */
const FULL = /disk is full|ENOSPC|out of space/;
/** With less free space, the secure stores fail without saying why, and SQLite reports a "disk I/O error". */
const MIN_FREE_BYTES = 5_000_000;

/** Rejects with a `StorageFull` if that is why the work has failed. */
export async function explainFullStorage<T>(work: () => Promise<T>): Promise<T> {
  try {
    return await work();
  } catch (cause) {
    const isFull = FULL.test(String(cause)) || Paths.availableDiskSpace < MIN_FREE_BYTES;
    throw isFull ? new StorageFull({ cause }) : cause;
  }
}
