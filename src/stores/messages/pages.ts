import type { MessagePage, NoteRow } from '@/services/messaging/types';
import { MESSAGE_FEE_MICRO } from '@/services/model/messagingConstants';
import { type LocalMessage, roundOf } from './localMessages';
import { addMessages, byId, changeMessage, type Threads } from './threads';

const findInThread = (threads: Threads, friend: string, id: string): LocalMessage | undefined => {
  const thread = threads.get(friend);
  return thread && byId(thread).get(id);
};

/** Whether the row's message is already stored with its round, so that the row can be skipped. */
export function isKnownRow(threads: Threads, owner: string, row: NoteRow): boolean {
  const message = findInThread(threads, row.sender === owner ? row.receiver : row.sender, row.id);
  return message !== undefined && roundOf(message) !== undefined;
}

/**
 * Adds a page's messages to the threads. Sent messages that are stored here become confirmed, including those whose
 * response was lost. Those that were sent from another device get an entry without a text, because replies may be
 * misleading if it isn't visible that they answer something.
 */
export function mergePage(threads: Threads, page: MessagePage, countAsUnread: boolean): Threads {
  let result = threads;
  const sentElsewhere: LocalMessage[] = [];
  for (const row of page.sent) {
    const { id, round, timestamp } = row;
    const copy = findInThread(result, row.receiver, id);
    const block = { round, timestamp };
    if (copy)
      result = changeMessage(result, copy.id, ({ attempt, ...message }) => ({
        ...message,
        id,
        status: 'confirmed',
        timestamp: timestamp ?? message.timestamp,
        block,
      }));
    else if (row.receiver !== row.sender) sentElsewhere.push(createPlaceholder(row));
  }
  return addMessages(result, [...page.messages, ...sentElsewhere], countAsUnread);
}

const createPlaceholder = ({ id, receiver, round, timestamp = 0, fee }: NoteRow): LocalMessage => ({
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
