import { base64ToBytes, bytesToBase64 } from 'algosdk';

import { getSupabaseClient } from '@/services/backend/client';
import type { MessageKeyRow } from '@/services/backend/tables';
import { KEY_REGISTRATION_PREFIX } from '@/services/model/messagingConstants';
import { isValidAddress } from '@/utils/codecs/address';
import { lookUpNote, searchNotes } from './indexerNotes';
import { hasSmallOrder } from './notes/encryption';
import { textToBase64 } from './notes/messageNotes';
import { createKeyRegistrationNote, parseKeyRegistrationNote } from './notes/registrationNotes';
import { sendNote } from './sendNote';
import type { NoteRow } from './types';

export interface MessagingKeyRegistration {
  address: string;
  /** Base64 */
  messagingPublicKey: string;
  registrationTxId: string;
  /** 0 for a registration that was made on this phone and hasn't been looked up yet. */
  registrationRound: number;
  /** Milliseconds since the epoch. */
  registeredAt: number;
}

const CACHE_TTL_MS = 300_000;
const INDEXER_LIMIT = 50;

/**
 * By address. All of these were found on the chain or made on this phone. An expired one is still used to skip the
 * check on the chain if the back end returns the same registration.
 */
const cache = new Map<string, { registration: MessagingKeyRegistration; storedAt: number }>();

/**
 * Publishes the key with a payment of 0 from the account to itself, unless an earlier attempt has done so. Returns the
 * transaction id.
 */
export async function registerMessagingKey(
  publicKey: Uint8Array,
  { address }: { address: string },
  pin?: string,
): Promise<string> {
  const note = createKeyRegistrationNote(publicKey);
  const messagingPublicKey = bytesToBase64(publicKey);
  const registered = await findMessagingKey(address, 0);
  if (registered?.messagingPublicKey === messagingPublicKey) return registered.registrationTxId;
  const replaces = registered?.registrationTxId;
  const registrationTxId = await sendNote({ from: address, to: address, note, replaces }, pin);
  const storedAt = Date.now();
  const made = { registrationTxId, registrationRound: 0, registeredAt: storedAt };
  cache.set(address, { registration: { address, messagingPublicKey, ...made }, storedAt });
  return registrationTxId;
}

/**
 * Undefined when the address has no key. Rejects when the lookup fails. A cached result is used for less than `maxAge`
 * milliseconds.
 */
export async function findMessagingKey(
  address: string,
  maxAge = CACHE_TTL_MS,
): Promise<MessagingKeyRegistration | undefined> {
  const cached = cache.get(address);
  if (cached && Math.abs(Date.now() - cached.storedAt) < maxAge) return cached.registration;
  if (!isValidAddress(address)) return undefined;
  const registration = await queryBackend(address, cached?.registration).catch((error) => {
    console.warn(`[Messaging] The back end gave no key for ${address}:`, error);
    return queryIndexer(address);
  });
  if (registration) cache.set(address, { registration, storedAt: Date.now() });
  // Keeps a registration that was made during the request
  else if (cache.get(address) === cached) cache.delete(address);
  return cache.get(address)?.registration;
}

/** Undefined when the address has no key. Rejects when the lookup fails. */
export async function getMessagingPublicKey(address: string): Promise<Uint8Array | undefined> {
  const registration = await findMessagingKey(address);
  return registration && base64ToBytes(registration.messagingPublicKey);
}

export const clearRegistrationCache = () => cache.clear();

/**
 * The back end's row only tells which transaction to look up with the indexer, so that only the indexer must be trusted.
 * With a forged key somebody else could read all later messages.
 */
async function queryBackend(address: string, checked?: MessagingKeyRegistration) {
  const client = await getSupabaseClient();
  if (!client) return queryIndexer(address);
  const { data, error } = await client
    .from('message_keys')
    .select('*')
    .eq('address', address)
    .order('round', { ascending: false })
    .limit(1);
  if (error) throw new Error(error.message);
  const [row] = data as MessageKeyRow[];
  if (!row) return undefined;

  const isChecked = checked?.registrationRound && checked.registrationTxId === row.txid;
  const registration = isChecked ? checked : parseRegistration(await lookUpNote(row.txid), address);
  if (!registration || registration.messagingPublicKey !== row.messaging_public_key)
    throw new Error('Its row is not what the chain says');
  return registration;
}

async function queryIndexer(address: string) {
  // Only sent notes: others can send any number of notes to the address
  const search = { address, prefix: KEY_REGISTRATION_PREFIX, role: 'sender' } as const;
  const { rows } = await searchNotes({ ...search, limit: INDEXER_LIMIT });
  for (const row of rows.sort((a, b) => (b.round ?? 0) - (a.round ?? 0))) {
    const registration = parseRegistration(row, address);
    if (registration) return registration;
  }
  return undefined;
}

function parseRegistration(row: NoteRow, address: string): MessagingKeyRegistration | undefined {
  if (row.sender !== address || row.receiver !== address || !row.round) return undefined;
  const key = parseKeyRegistrationNote(textToBase64(row.note));
  if (!key || hasSmallOrder(key)) return undefined;
  return {
    address,
    messagingPublicKey: bytesToBase64(key),
    registrationTxId: row.id,
    registrationRound: row.round,
    registeredAt: row.timestamp ?? Date.now(),
  };
}
