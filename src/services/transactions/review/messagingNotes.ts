import { KEY_REGISTRATION_PREFIX, MESSAGE_NOTE_PREFIX } from '@/services/model/messagingConstants';
import { decodeNote } from '@/services/network/history/notes';
import type { Risk } from './types';

/** Without the version numbers, as other readers may also accept later versions. */
const [KEY, MESSAGE] = [KEY_REGISTRATION_PREFIX, MESSAGE_NOTE_PREFIX].map((prefix) =>
  prefix.slice(0, prefix.indexOf(':')),
) as [string, string];
/** Enough for the prefixes in Base64. */
const CHECKED_LENGTH = 64;

const givesKeyAway: Risk = {
  title: 'Hands over your private messages',
  explanation:
    'From then on, whoever asks for this can read what friends write to you, and you no longer can.',
  threatens: 'assets',
};

const speaksForYou: Risk = {
  title: 'Writes a message in your name',
  explanation: 'Its reader will take it for your own words, and nobody can see here what it says.',
};

/**
 * The risk of a note that is a private message or a messaging key. Only the wallet's own messaging may send these
 * without a warning. Case, invisible characters and Base64 are ignored, as some readers ignore them too.
 */
export function messagingRisk(note: string | Uint8Array | undefined): Risk | undefined {
  const text = decodeNote(typeof note === 'string' ? new TextEncoder().encode(note) : note);
  const start = withoutInvisible(text).slice(0, CHECKED_LENGTH);
  const starts = [start, withoutInvisible(decodeNote(start))].map((part) => part.toLowerCase());
  if (starts.some((part) => part.startsWith(KEY))) return givesKeyAway;
  return starts.some((part) => part.startsWith(MESSAGE)) ? speaksForYou : undefined;
}

const withoutInvisible = (text = '') => text.replace(/[^!-~]+/g, '');
