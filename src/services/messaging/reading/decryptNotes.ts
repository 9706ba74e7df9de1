import { base64ToBytes, bytesToBase64 } from 'algosdk';

import { isWiped, type MessagingKeyPair } from '@/services/keyStore/messagingKeys';
import { decryptMessageV2 } from '@/services/messaging/notes/encryption';
import { parseMessageNote, verifySender } from '@/services/messaging/notes/messageNotes';
import type { ChatMessage, NoteRow } from '@/services/messaging/types';
import { MESSAGE_FEE_MICRO } from '@/services/model/messagingConstants';
import { processInChunks } from '@/utils/async/processInChunks';

/** `writtenAt` is the time that the sender claims. */
type DecryptedNote = { content: string; writtenAt: number; ephemeralKey: string };

/**
 * By account, then by sender and note. Null for notes that can't be decrypted. Cached because a key agreement is slow
 * on a phone.
 */
const cache = new Map<string, Map<string, DecryptedNote | null>>();

/** Without an address it clears the notes of all accounts. */
export function clearDecryptedNotes(address?: string): void {
  if (address) cache.delete(address);
  else cache.clear();
}

/** The messages in rows that were sent to the key pair's account, oldest first. Other notes are skipped. */
export async function decryptNotes(
  rows: readonly NoteRow[],
  pair: MessagingKeyPair,
): Promise<ChatMessage[]> {
  const owner = pair.accountAddress;
  const cached = cache.get(owner) ?? new Map<string, DecryptedNote | null>();
  cache.set(owner, cached);

  const decrypted = await processInChunks(rows, (row) => {
    // With a wiped key all notes would be cached as impossible to decrypt
    if (isWiped(pair)) throw new Error('The messaging key is no longer at hand. Try again.');
    const key = row.sender + row.note;
    if (!cached.has(key)) cached.set(key, decryptNote(row, pair));
    const note = cached.get(key);
    return note ? [{ row, ...note }] : [];
  });
  return decrypted
    .flat()
    .sort((a, b) => (a.row.round ?? 0) - (b.row.round ?? 0) || a.writtenAt - b.writtenAt)
    .map(({ row, content, writtenAt, ephemeralKey }) => ({
      id: row.id,
      threadId: row.sender,
      direction: row.sender === owner ? 'sent' : 'received',
      content,
      timestamp: [row.timestamp, writtenAt].find(isTime) ?? 0,
      status: 'confirmed',
      confirmedRound: row.round,
      fee: row.fee ?? MESSAGE_FEE_MICRO,
      ephemeralKey,
    }));
}

/** Times come from others and are stored: one outside the range of `Date` would break the chat permanently. */
const isTime = (time?: number) => !Number.isNaN(new Date(time ?? NaN).getTime());

function decryptNote({ id, sender, note }: NoteRow, pair: MessagingKeyPair): DecryptedNote | null {
  const parsed = parseMessageNote(note);
  if (!parsed) return null;
  try {
    if (parsed.version !== 2) throw new Error('Its format is not supported');
    if (!verifySender(sender, parsed.payload)) throw new Error('It names another sender');
    const content = decryptMessageV2(parsed.payload, pair.secretKey, pair.publicKey);
    const { t, epk } = parsed.payload;
    // Encoded again, as several texts stand for the same bytes
    return { content, writtenAt: Number(t) || 0, ephemeralKey: bytesToBase64(base64ToBytes(epk)) };
  } catch (error) {
    console.warn(`[Messaging] Passed over message ${id}:`, error);
    return null;
  }
}
