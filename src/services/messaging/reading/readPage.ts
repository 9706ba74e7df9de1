import type { MessagingKeyPair } from '@/services/keyStore/messagingKeys';
import { parseMessageNote } from '@/services/messaging/notes/messageNotes';
import type { MessagePage, NoteRow } from '@/services/messaging/types';
import { readChain } from './chainRows';
import { readRows, type RowQuery } from './messageRows';
import { decryptNotes } from './decryptNotes';

/** Skips rows for which `isKnown` returns true. */
export async function readPage(
  query: RowQuery,
  pair: MessagingKeyPair,
  isKnown = (_row: NoteRow) => false,
): Promise<MessagePage> {
  const { owner, counterpart } = query;
  const isNew = (row: NoteRow) => {
    const other = row.sender === owner ? row.receiver : row.sender;
    return (counterpart === undefined || counterpart === other) && !isKnown(row);
  };
  const found = await readRows(query);
  const { rows, reachedRound } = found.reachedRound
    ? found
    : await readFromChain(query, found, isNew);
  const newRows = rows.filter(isNew);
  const received = newRows.filter(({ receiver }) => receiver === owner);
  return {
    messages: await decryptNotes(received, pair),
    sent: newRows.filter(({ sender, note }) => sender === owner && parseMessageNote(note)),
    reachedRound,
    beforeRound: found.beforeRound,
  };
}

/**
 * Reads the rounds for which the back end has new rows from the chain. The back end's own rows are not used: they may
 * be incomplete, and only the chain proves who sent a note, as anybody can encrypt one and name any sender in it.
 */
async function readFromChain(
  { owner, counterpart, fromRound, beforeRound, asksChain }: RowQuery,
  found: Awaited<ReturnType<typeof readRows>>,
  isNew: (row: NoteRow) => boolean,
): ReturnType<typeof readChain> {
  const rounds = found.rows.filter(isNew).flatMap(({ round }) => round ?? []);
  const newest = Math.max(...rounds);
  if (!counterpart && (found.rows.length > 0 || beforeRound || asksChain))
    return readChain(owner, { fromRound: found.beforeRound ?? fromRound, beforeRound }, newest);
  if (rounds.length === 0) return { rows: [] };
  // For one conversation only the rounds with new rows: in the others there may be thousands of messages since
  return readChain(owner, { fromRound: Math.min(...rounds), beforeRound: newest + 1 }, newest);
}
