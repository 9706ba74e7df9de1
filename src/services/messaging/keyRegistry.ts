import { base64ToBytes, bytesToBase64 } from 'algosdk';

import { getSupabaseClient } from '@/services/backend/client';
import type { MessageKeyRow } from '@/services/backend/tables';
import { KEY_REGISTRATION_PREFIX } from '@/services/model/messagingConstants';
import { isValidAddress } from '@/utils/codecs/address';
import { lookUpNote, searchNotes } from './indexerNotes';
import { hasSmallOrder } from './notes/encryption';
import { textToBase64 } from './notes/messageNotes';
import { createKeyRegistrationNote, parseKeyRegistrationNote } from './notes/registrationNotes';
import { acknowledgeNote, sendNote } from './sendNote';
import type { NoteRow } from './types';

export interface MessagingKeyRegistration {
  address: string;
  /** Base64 */
  messagingPublicKey: string;
  registrationTxId: string;
  /** 0 for one made on this phone and not yet looked up. */
  registrationRound: number;
  /** ms since the epoch */
  registeredAt: number;
}

const CACHE_TTL_MS = 300_000;
const INDEXER_LIMIT = 50;

/** Each was seen on the chain, or made here. One that is too old to answer with still spares a second check. */
const cache = new Map<string, { registration: MessagingKeyRegistration; storedAt: number }>();

/** Publishes the key in a payment of nothing to the account itself, and gives that payment's id. */
export async function registerMessagingKey(
  publicKey: Uint8Array,
  { address }: { address: string },
  pin?: string,
): Promise<string> {
  const note = createKeyRegistrationNote(publicKey);
  const messagingPublicKey = bytesToBase64(publicKey);
  const registrationTxId = await sendNote({ from: address, to: address, note }, pin);
  const storedAt = Date.now();
  const made = { registrationTxId, registrationRound: 0, registeredAt: storedAt };
  cache.set(address, { registration: { address, messagingPublicKey, ...made }, storedAt });
  await acknowledgeNote(registrationTxId);
  return registrationTxId;
}

/** Nothing when the address has no key; fails when that can't be told. */
export async function findMessagingKey(
  address: string,
): Promise<MessagingKeyRegistration | undefined> {
  const cached = cache.get(address);
  if (cached && Math.abs(Date.now() - cached.storedAt) < CACHE_TTL_MS) return cached.registration;
  if (!isValidAddress(address)) return undefined;
  const registration = await queryBackend(address, cached?.registration).catch((error) => {
    console.warn(`[Messaging] The back end gave no key for ${address}:`, error);
    return queryIndexer(address);
  });
  if (registration) cache.set(address, { registration, storedAt: Date.now() });
  // Not one that was made while the question was on its way
  else if (cache.get(address) === cached) cache.delete(address);
  return cache.get(address)?.registration;
}

/** Never fails: a key that can't be looked up counts as none. */
export const lookupMessagingKey = (address: string) =>
  findMessagingKey(address).catch((error) => {
    console.error(`[Messaging] Failed to look up the key of ${address}:`, error);
    return undefined;
  });

export async function isMessagingKeyRegistered(address: string): Promise<boolean> {
  return (await lookupMessagingKey(address)) !== undefined;
}

/** Fails as `findMessagingKey` does. */
export async function getMessagingPublicKey(address: string): Promise<Uint8Array | undefined> {
  const registration = await findMessagingKey(address);
  return registration && base64ToBytes(registration.messagingPublicKey);
}

export const clearRegistrationCache = () => cache.clear();

/** Whoever could put a false key here would read every later message, so a row only says where to look. */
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
  // Not what others wrote to the address, of which there can be any amount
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
