import { isWiped, type MessagingKeyPair } from '@/services/keyStore/messagingKeys';
import { decryptMessageV2 } from '@/services/messaging/notes/encryption';
import { parseMessageNote, verifySender } from '@/services/messaging/notes/messageNotes';
import type { ChatMessage, NoteRow } from '@/services/messaging/types';
import { MESSAGE_FEE_MICRO } from '@/services/model/messagingConstants';
import { processInChunks } from '@/utils/async/processInChunks';

/** The text, and when its author says it was written. */
type DecryptedNote = { content: string; writtenAt: number };

/** By account, then by sender and note; null for a note that stays shut. A key agreement is slow on a phone. */
const cache = new Map<string, Map<string, DecryptedNote | null>>();

/** Without an address, every account's. */
export function clearDecryptedNotes(address?: string): void {
  if (address) cache.delete(address);
  else cache.clear();
}

/** The messages among rows written to the pair's account, oldest first. Any other note is passed over. */
export async function decryptNotes(
  rows: readonly NoteRow[],
  pair: MessagingKeyPair,
): Promise<ChatMessage[]> {
  const own = pair.accountAddress;
  const known = cache.get(own) ?? new Map<string, DecryptedNote | null>();
  cache.set(own, known);

  const opened = await processInChunks(rows, (row) => {
    // With a wiped key every note would pass for one that stays shut
    if (isWiped(pair)) throw new Error('The messaging key is no longer at hand. Try again.');
    const key = row.sender + row.note;
    if (!known.has(key)) known.set(key, decryptNote(row, pair));
    const outcome = known.get(key);
    return outcome ? [{ row, ...outcome }] : [];
  });
  return opened
    .flat()
    .sort((a, b) => (a.row.round ?? 0) - (b.row.round ?? 0) || a.writtenAt - b.writtenAt)
    .map(({ row, content, writtenAt }) => ({
      id: row.id,
      threadId: row.sender,
      direction: row.sender === own ? 'sent' : 'received',
      content,
      timestamp: [row.timestamp, writtenAt].find(isTime) ?? 0,
      status: 'confirmed',
      confirmedRound: row.round,
      fee: row.fee ?? MESSAGE_FEE_MICRO,
    }));
}

/** It comes from outside and is stored: one that no date can hold would break the chat for good. */
const isTime = (time?: number) => !Number.isNaN(new Date(time ?? NaN).getTime());

function decryptNote({ id, sender, note }: NoteRow, pair: MessagingKeyPair): DecryptedNote | null {
  const parsed = parseMessageNote(note);
  if (!parsed) return null;
  try {
    if (parsed.version !== 2) throw new Error('Its format is not supported');
    if (!verifySender(sender, parsed.payload)) throw new Error('It names another sender');
    const content = decryptMessageV2(parsed.payload, pair.secretKey, pair.publicKey);
    return { content, writtenAt: Number(parsed.payload.t) || 0 };
  } catch (error) {
    console.warn(`[Messaging] Passed over message ${id}:`, error);
    return null;
  }
}
