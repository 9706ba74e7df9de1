import type { ChatMessage, NoteRow, SendAttempt } from '@/services/messaging/types';

export interface LocalMessage extends ChatMessage {
  /** Only for sent messages, until they are confirmed. */
  attempt?: SendAttempt;
  /** The block of a sent message. */
  block?: Pick<NoteRow, 'round' | 'timestamp'>;
}

/**
 * "unknown": the network may have the message, although sending it has ended. It is confirmed once it is found on the
 * chain, and sending it again continues the same payment.
 */
export const deliveryStatus = ({ status, attempt }: LocalMessage) =>
  status === 'failed' && attempt && !attempt.isRefused ? 'unknown' : status;

/** The round in which the message was confirmed, if it is known. */
export const roundOf = ({ block, confirmedRound }: LocalMessage) => confirmedRound ?? block?.round;

/** The times of blocks are in whole seconds, and several blocks can have the same. */
const secondOf = ({ timestamp }: LocalMessage) => Math.floor(timestamp / 1000);
const compareMessages = (a: LocalMessage, b: LocalMessage): number =>
  secondOf(a) - secondOf(b) || (roundOf(a) ?? Infinity) - (roundOf(b) ?? Infinity) || 0;

/**
 * Inserts messages into a sorted list. Sorting the whole list with each new message would block a phone's screen, as
 * somebody may have sent thousands.
 */
export function insertSorted(
  sorted: readonly LocalMessage[],
  added: readonly LocalMessage[],
): LocalMessage[] {
  const parts: LocalMessage[][] = [];
  let from = 0;
  for (const message of [...added].sort(compareMessages)) {
    const index = findInsertIndex(message, sorted);
    parts.push(sorted.slice(from, index), [message]);
    from = index;
  }
  return [...parts, sorted.slice(from)].flat();
}

/** After all messages that are not newer. */
function findInsertIndex(message: LocalMessage, sorted: readonly LocalMessage[]): number {
  let [low, high] = [0, sorted.length];
  while (low < high) {
    const middle = (low + high) >> 1;
    if (compareMessages(sorted[middle]!, message) > 0) high = middle;
    else low = middle + 1;
  }
  return low;
}
