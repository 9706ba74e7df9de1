import { sha256 } from '@noble/hashes/sha2.js';
import { type Address, bytesToBase64, bytesToHex } from 'algosdk';

import { sanitizeNote } from '@/services/network/history/notes';
import type { Detail } from './types';

type Value = Detail['value'] | number | bigint | Address | undefined;

/** Leaves out what a transaction doesn't contain: a number of 0, an empty text or no value. */
export function listDetails(values: Record<string, Value>): Detail[] {
  return Object.entries(values).flatMap(([label, value]) => {
    if (!value) return [];
    if (typeof value === 'string') return { label, value };
    if (typeof value !== 'object') return { label, value: String(value) };
    return { label, value: 'publicKey' in value ? { address: value.toString() } : value };
  });
}

/** For details that nobody can judge. */
export const technical = (details: Detail[]): Detail[] =>
  details.map((detail) => ({ ...detail, isTechnical: true }));

export const formatKey = (key?: Uint8Array): string | undefined => key && bytesToBase64(key);

/** The network accepts no longer lists, so such a transaction can't go through. */
const MAX_LISTED = 16;

/** One detail for each item of a list. */
export function listEach<T>(
  label: string,
  items: readonly T[],
  format: (item: T) => Detail['value'],
): Detail[] {
  const details = items.slice(0, MAX_LISTED).map((item) => ({ label, value: format(item) }));
  const rest = items.length - MAX_LISTED;
  return rest > 0 ? [...details, { label, value: `and ${rest} more` }] : details;
}

/** In one line. Undefined for an empty list. */
export function joinIds(ids: readonly (number | bigint)[]): string | undefined {
  const rest = ids.length - MAX_LISTED;
  const shown = ids.slice(0, MAX_LISTED).join(', ');
  return rest > 0 ? `${shown} and ${rest} more` : shown || undefined;
}

const MAX_SHOWN_BYTES = 128;
const SHOWN_END = 32;

/**
 * Printable ASCII is quoted as text, anything else is shown in hexadecimal. Of a long value only the beginning and the end are
 * shown, and a hash of all.
 */
export function formatBytes(bytes: Uint8Array): string {
  if (bytes.length === 0) return 'Empty';
  if (bytes.length > MAX_SHOWN_BYTES) {
    const start = bytes.slice(0, MAX_SHOWN_BYTES - SHOWN_END);
    return `${formatBytes(start)}…${formatBytes(bytes.slice(-SHOWN_END))} (${formatHash(bytes)})`;
  }
  const text = String.fromCharCode(...bytes);
  return /^[!-~]+( [!-~]+)*$/.test(text) ? `“${text}”` : `0x${bytesToHex(bytes)}`;
}

/** For a program or another value that nobody could read. */
export const formatHash = (bytes: Uint8Array): string =>
  `${bytes.length} bytes, SHA-256 ${bytesToHex(sha256(bytes))}`;

/**
 * As text or, if it isn't valid UTF-8, in hexadecimal. An exchange may not recognise a deposit whose note contains an
 * invisible character, so a hash follows if the shown text isn't the whole note. Line breaks are shown as spaces.
 */
export function describeNote(note: Uint8Array): Record<string, Detail['value'] | undefined> {
  if (note.length === 0) return {};
  try {
    const text = new TextDecoder('utf-8', { fatal: true }).decode(note);
    const shown = sanitizeNote(text);
    const isWhole = shown === text.replace(/\s+/g, ' ').trim();
    return {
      Note: shown && { quoted: shown },
      'Whole Note': isWhole ? undefined : formatHash(note),
    };
  } catch {
    return { Note: formatBytes(note) };
  }
}
