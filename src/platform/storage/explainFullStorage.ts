import { Paths } from 'expo-file-system';

import { StorageFull } from '@/utils/errors/StorageFull';

/** What SQLite, Android and iPhones say. A folder that the user has chosen can be on another storage than the app. */
const FULL = /disk is full|ENOSPC|out of space/;
/** With less free space, the secure stores fail without saying why, and SQLite reports a "disk I/O error". */
const MIN_FREE_BYTES = 5_000_000;

/** Rejects with a `StorageFull` if that is why the work has failed. `place` replaces "This phone’s storage" in its text. */
export async function explainFullStorage<T>(work: () => Promise<T>, place?: string): Promise<T> {
  try {
    return await work();
  } catch (cause) {
    // Null if an iPhone can't find it out, although the type doesn't say so
    const free: number | null = Paths.availableDiskSpace;
    const isFull = FULL.test(String(cause)) || (free !== null && free < MIN_FREE_BYTES);
    throw isFull ? new StorageFull({ cause }, place) : cause;
  }
}
