import { stripUnsafeCharacters } from './sanitizeText';

/** What "Share Address" writes before an address. */
export const SHARED_ADDRESS = 'My Zun wallet address: ';

/**
 * Reads what was typed or pasted where an address or a name is expected. Of other words, only those of "Share Address" are
 * taken off: the rest may be a note that an exchange needs.
 */
export const readEntered = (text: string): string =>
  stripUnsafeCharacters(text).replace(SHARED_ADDRESS, '').trim();
