import { equalBytes } from '@noble/ciphers/utils.js';
import { base64ToBytes, bytesToBase64, decodeAddress } from 'algosdk';

import { MESSAGE_NOTE_PREFIX, MESSAGE_NOTE_PREFIX_V1 } from '@/services/model/messagingConstants';

/** Keys, nonce and ciphertext are Base64. */
export interface MessagePayloadV2 {
  v: 2;
  /** The key inside the sender's address. */
  from: string;
  /** The public key made for this message alone. */
  epk: string;
  n: string;
  c: string;
  /** When it was encrypted, in ms since the epoch by the sender's clock. */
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

/** Takes a note's bytes in Base64, as an indexer gives them. Nothing for a note that is no message. */
export function parseMessageNoteAny(noteBase64: string): ParsedNote | undefined {
  try {
    return parseMessageNote(base64ToText(noteBase64));
  } catch {
    return undefined;
  }
}

/** The same for a note that is at hand as text. */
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

/** Anybody can copy a note from the chain into a payment of their own: only its author's counts. */
export function verifySender(
  senderAddress: string,
  payload: MessagePayloadV2 | MessagePayloadV1,
): boolean {
  try {
    const named = 'v' in payload ? payload.from : payload.senderPubKey;
    return equalBytes(getPublicKeyFromAddress(senderAddress), base64ToBytes(named));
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
