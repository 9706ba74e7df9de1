import type { MessagingKeyPair } from '@/services/keyStore/messagingKeys';
import { parseMessageNote } from '@/services/messaging/notes/messageNotes';
import type { MessagePage, NoteRow } from '@/services/messaging/types';
import { readChain } from './chainRows';
import { readRows, type RowQuery } from './messageRows';
import { decryptNotes } from './decryptNotes';

/** Rows that the caller knows are passed over. */
export async function readPage(
  query: RowQuery,
  pair: MessagingKeyPair,
  isKnown = (_row: NoteRow) => false,
): Promise<MessagePage> {
  const { own, counterpart } = query;
  const isNew = (row: NoteRow) => {
    const other = row.sender === own ? row.receiver : row.sender;
    return (counterpart === undefined || counterpart === other) && !isKnown(row);
  };
  const told = await readRows(query);
  const { rows, reachedRound } = told.reachedRound ? told : await readFromChain(query, told, isNew);
  const news = rows.filter(isNew);
  const received = news.filter(({ receiver }) => receiver === own);
  return {
    messages: await decryptNotes(received, pair),
    sent: news.filter(({ sender, note }) => sender === own && parseMessageNote(note)),
    reachedRound,
    beforeRound: told.beforeRound,
  };
}

/**
 * What the chain has where the back end tells of something. A note proves nothing about its author, as anybody can
 * encrypt one and name any sender in it, and the back end's rows may come late: only the chain leaves nothing out.
 */
async function readFromChain(
  { own, counterpart, fromRound, beforeRound }: RowQuery,
  told: Awaited<ReturnType<typeof readRows>>,
  isNew: (row: NoteRow) => boolean,
): ReturnType<typeof readChain> {
  const rounds = told.rows.filter(isNew).flatMap(({ round }) => round ?? []);
  const newest = Math.max(...rounds);
  if (!counterpart && (told.rows.length > 0 || beforeRound))
    return readChain(own, { fromRound: told.beforeRound ?? fromRound, beforeRound }, newest);
  if (rounds.length === 0) return { rows: [] };
  // Of one conversation no more than its news: others may have written thousands since
  return readChain(own, { fromRound: Math.min(...rounds), beforeRound: newest + 1 }, newest);
}
