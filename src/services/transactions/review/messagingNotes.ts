import { KEY_REGISTRATION_PREFIX, MESSAGE_NOTE_PREFIX } from '@/services/model/messagingConstants';
import { decodeNote } from '@/services/network/history/notes';
import type { Risk } from './types';

/** Without their versions: whoever reads notes may take the next one too. */
const [KEY, MESSAGE] = [KEY_REGISTRATION_PREFIX, MESSAGE_NOTE_PREFIX].map((prefix) =>
  prefix.slice(0, prefix.indexOf(':')),
) as [string, string];
/** Some more than the marks take in Base64. */
const START = 64;

const givesKeyAway: Risk = {
  title: 'Hands over your private messages',
  explanation:
    'From then on, whoever asks for this can read what friends write to you, and you no longer can.',
};

const speaksForYou: Risk = {
  title: 'Writes a message in your name',
  explanation: 'Its reader will take it for your own words, and nobody can see here what it says.',
};

/**
 * What a note does among the private messages, which only the wallet's own messaging may write unasked. More
 * is recognised than readers accept: some look past a first invisible character, and services decode Base64.
 */
export function messagingRisk(note: string | Uint8Array | undefined): Risk | undefined {
  const text = decodeNote(typeof note === 'string' ? new TextEncoder().encode(note) : note);
  const start = withoutUnseen(text).slice(0, START);
  const starts = [start, withoutUnseen(decodeNote(start))].map((part) => part.toLowerCase());
  if (starts.some((part) => part.startsWith(KEY))) return givesKeyAway;
  return starts.some((part) => part.startsWith(MESSAGE)) ? speaksForYou : undefined;
}

const withoutUnseen = (text = '') => text.replace(/[^!-~]+/g, '');
