import { base64ToBytes, bytesToBase64 } from 'algosdk';

import { KEY_REGISTRATION_PREFIX } from '@/services/model/messagingConstants';
import { assertLength, base64ToText } from './messageNotes';

/** For example "zun-msg-key:v1:q83v…=": the prefix and the public key in Base64. */
export function createKeyRegistrationNote(publicKey: Uint8Array): string {
  assertLength('public key', publicKey, 32);
  return KEY_REGISTRATION_PREFIX + bytesToBase64(publicKey);
}

/** The registered public key of a note in Base64. Undefined if it is not a registration. */
export function parseKeyRegistrationNote(noteBase64: string): Uint8Array | undefined {
  try {
    const note = base64ToText(noteBase64);
    if (!note.startsWith(KEY_REGISTRATION_PREFIX)) return undefined;
    const key = base64ToBytes(note.slice(KEY_REGISTRATION_PREFIX.length));
    return key.length === 32 ? key : undefined;
  } catch {
    return undefined;
  }
}
