import { findCause } from './errorCauses';

/** Nothing more can be stored. Phones report this with many different errors, so `platform/storage` translates them. */
export class StorageFull extends Error {
  override readonly name = 'StorageFull';

  constructor(options?: ErrorOptions, place = 'This phone’s storage') {
    super(`${place} is full. Free some space and try again.`, options);
  }
}

/** Replaces a text for users that gives no reason, if a full storage was the reason. */
export const unlessStorageFull = (error: unknown, text: string): string =>
  findCause(error, StorageFull)?.message ?? text;
