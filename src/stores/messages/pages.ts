import type { MessagePage, NoteRow } from '@/services/messaging/types';
import { MESSAGE_FEE_MICRO } from '@/services/model/messagingConstants';
import { type LocalMessage, roundOf } from './localMessages';
import { addMessages, byId, changeMessage, type Threads } from './threads';

const findInThread = (
  threads: Threads,
  { id }: NoteRow,
  friend: string,
): LocalMessage | undefined => {
  const thread = threads.get(friend);
  return thread && byId(thread).get(id);
};

/** Whether a row of the account's has nothing to add to what is held of it. */
export function isKnownRow(threads: Threads, owner: string, row: NoteRow): boolean {
  const held = findInThread(threads, row, row.sender === owner ? row.receiver : row.sender);
  return held !== undefined && roundOf(held) !== undefined;
}

export const findSentMessage = (threads: Threads, row: NoteRow) =>
  findInThread(threads, row, row.receiver);

/**
 * Adds what a page has brought. Own copies are settled by it: one whose answer was lost went out after all. Where there is
 * none, the place of what was written stays marked, as the replies could mean anything without it.
 */
export function mergePage(threads: Threads, page: MessagePage, isNews: boolean): Threads {
  let result = threads;
  const elsewhere: LocalMessage[] = [];
  for (const row of page.sent) {
    const { id, round, timestamp } = row;
    const copy = findSentMessage(result, row);
    const block = { round, timestamp };
    if (copy)
      result = changeMessage(result, copy.id, ({ attempt, ...message }) => ({
        ...message,
        id,
        status: 'confirmed',
        timestamp: timestamp ?? message.timestamp,
        block,
      }));
    else if (row.receiver !== row.sender) elsewhere.push(writtenElsewhere(row));
  }
  return addMessages(result, [...page.messages, ...elsewhere], isNews);
}

const writtenElsewhere = ({ id, receiver, round, timestamp = 0, fee }: NoteRow): LocalMessage => ({
  id,
  threadId: receiver,
  direction: 'sent',
  status: 'confirmed',
  content: '',
  isElsewhere: true,
  timestamp,
  block: { round, timestamp },
  fee: fee ?? MESSAGE_FEE_MICRO,
});
