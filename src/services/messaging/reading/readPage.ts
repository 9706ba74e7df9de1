import type { MessagingKeyPair } from '@/services/keyStore/messagingKeys';
import type { MessagePage, NoteRow } from '@/services/messaging/types';
import { onChain } from './chainRows';
import { readRows, type RowQuery } from './messageRows';
import { openNotes } from './openNotes';

/** Messages whose ids are `known` are neither opened nor checked again. */
export async function readPage(
  query: RowQuery,
  pair: MessagingKeyPair,
  known?: ReadonlySet<string>,
): Promise<MessagePage> {
  const { own, counterpart } = query;
  const { rows, ...rounds } = await readRows(query);
  const isAsked = (other: string) => counterpart === undefined || other === counterpart;
  const isNew = ({ id, sender, receiver }: NoteRow) =>
    receiver === own && isAsked(sender) && !known?.has(id);

  const received = rows.filter(isNew);
  let messages = await openNotes(received, pair);
  // Only what opened is checked: the rest is never held, and would cost a request at every poll
  const opened = new Set(messages.map(({ id }) => id));
  const claimed = received.filter(({ id, isHearsay }) => isHearsay && opened.has(id));
  if (claimed.length > 0)
    messages = await openNotes((await onChain(own, claimed)).filter(isNew), pair);

  const isPast = ({ round = 0 }: NoteRow) => round <= (rounds.newestRound ?? 0);
  const sent = rows.filter((row) => row.sender === own && isAsked(row.receiver) && isPast(row));
  return { ...rounds, messages, sent };
}
