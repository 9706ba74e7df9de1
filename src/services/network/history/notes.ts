import { sanitizeText } from '@/utils/sanitizeText';

/** A note as people read it; nothing when it is empty. */
export function decodeNote(note: Uint8Array | string | undefined): string | undefined {
  if (!note?.length) return undefined;
  try {
    return typeof note === 'string' ? decodeText(note) : new TextDecoder().decode(note);
  } catch (error) {
    console.error('Failed to decode transaction note:', error);
    return undefined;
  }
}

/** No network takes a longer one. */
const MAX_NOTE_LENGTH = 1024;

/** A note among what else a transaction does, none of which its lines may push away or imitate. */
export const sanitizeNote = (note: string | undefined): string | undefined =>
  sanitizeText(note, MAX_NOTE_LENGTH) || undefined;

/** The indexing service gives some notes in base64 and some as they are, and doesn't say which. */
function decodeText(note: string): string {
  let binary;
  try {
    binary = atob(note);
  } catch {
    return note;
  }
  if (withoutPadding(btoa(binary)) !== withoutPadding(note)) return note;
  return new TextDecoder().decode(Uint8Array.from(binary, (letter) => letter.charCodeAt(0)));
}

const withoutPadding = (base64: string) => base64.replace(/=+$/, '');
