import { sanitizeText } from '@/utils/sanitizeText';

/** The note as text, or undefined when it is empty. */
export function decodeNote(note: Uint8Array | string | undefined): string | undefined {
  if (!note?.length) return undefined;
  try {
    return typeof note === 'string' ? decodeText(note) : new TextDecoder().decode(note);
  } catch (error) {
    console.error('Failed to decode transaction note:', error);
    return undefined;
  }
}

/** The networks don't accept longer notes. */
const MAX_NOTE_LENGTH = 1024;

/** Makes a note safe to show in a review, where its text could otherwise hide or imitate other details. */
export const sanitizeNote = (note: string | undefined): string | undefined =>
  sanitizeText(note, MAX_NOTE_LENGTH) || undefined;

/** The Lodan API returns some notes in Base64 and others as plain text, without saying which. */
function decodeText(note: string): string {
  let binary;
  try {
    binary = atob(note);
  } catch {
    return note;
  }
  if (withoutPadding(btoa(binary)) !== withoutPadding(note)) return note;
  return new TextDecoder().decode(Uint8Array.from(binary, (char) => char.charCodeAt(0)));
}

const withoutPadding = (base64: string) => base64.replace(/=+$/, '');
