import { equalBytes } from '@noble/ciphers/utils.js';
import { base64ToBytes, bytesToBase64, decodeAddress } from 'algosdk';

import { MESSAGE_NOTE_PREFIX, MESSAGE_NOTE_PREFIX_V1 } from '@/services/model/messagingConstants';

/**
 * The content of a message note: "zun-msg:v2:eyJ2Ijoy…", where Base64 of this object as JSON follows the prefix. Keys,
 * nonce (`n`) and ciphertext (`c`) are in Base64.
 */
export interface MessagePayloadV2 {
  v: 2;
  /** The public key that the sender's address contains. */
  from: string;
  /** The ephemeral public key, which is created for this message only. */
  epk: string;
  n: string;
  c: string;
  /** Milliseconds since the epoch, by the sender's clock. */
  t: number;
}

export interface MessagePayloadV1 {
  nonce: string;
  ciphertext: string;
  senderPubKey: string;
  timestamp: number;
}

export type ParsedNote =
  { version: 2; payload: MessagePayloadV2 } | { version: 1; payload: MessagePayloadV1 };

export const textToBase64 = (text: string) => bytesToBase64(new TextEncoder().encode(text));
export const base64ToText = (base64: string) => new TextDecoder().decode(base64ToBytes(base64));

export function createMessageNoteV2({ v, from, epk, n, c, t }: MessagePayloadV2): string {
  return MESSAGE_NOTE_PREFIX + textToBase64(JSON.stringify({ v, from, epk, n, c, t }));
}

/** Parses a note in Base64, as the indexer returns it. Undefined if it is not a message. */
export function parseMessageNoteAny(noteBase64: string): ParsedNote | undefined {
  try {
    return parseMessageNote(base64ToText(noteBase64));
  } catch {
    return undefined;
  }
}

/** Parses a note as text. Undefined if it is not a message. */
export function parseMessageNote(note: string): ParsedNote | undefined {
  const v2 = payloadAfter(MESSAGE_NOTE_PREFIX, note, ['from', 'epk', 'n', 'c', 't']);
  if (v2?.v === 2) return { version: 2, payload: v2 };
  const fields = ['nonce', 'ciphertext', 'senderPubKey', 'timestamp'];
  const v1 = payloadAfter(MESSAGE_NOTE_PREFIX_V1, note, fields);
  return v1 && { version: 1, payload: v1 };
}

function payloadAfter(prefix: string, note: string, fields: string[]) {
  if (!note.startsWith(prefix)) return undefined;
  try {
    const payload = JSON.parse(base64ToText(note.slice(prefix.length)));
    return fields.every((field) => payload[field]) ? payload : undefined;
  } catch {
    return undefined;
  }
}

/** Whether the note was sent by its author. Anybody can copy a note from the chain and send it again. */
export function verifySender(
  senderAddress: string,
  payload: MessagePayloadV2 | MessagePayloadV1,
): boolean {
  try {
    const author = 'v' in payload ? payload.from : payload.senderPubKey;
    return equalBytes(getPublicKeyFromAddress(senderAddress), base64ToBytes(author));
  } catch {
    return false;
  }
}

export const getPublicKeyFromAddress = (address: string): Uint8Array =>
  decodeAddress(address).publicKey;

export function extractPublicKeyFromSecret(secretKey: Uint8Array): Uint8Array {
  assertLength('secret key', secretKey, 64);
  return secretKey.slice(32);
}

export function assertLength(what: string, { length }: Uint8Array, expected: number): void {
  if (length !== expected)
    throw new Error(`Invalid ${what} length: expected ${expected} bytes, got ${length}`);
}
