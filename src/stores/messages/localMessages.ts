import type { ChatMessage, NoteRow, SendAttempt } from '@/services/messaging/types';

export interface LocalMessage extends ChatMessage {
  /** Of an own message, until it is known to be sent. */
  attempt?: SendAttempt;
  /** Where the chain has an own message. */
  block?: Pick<NoteRow, 'round' | 'timestamp'>;
}

/** Where the chain has it, if that is known. */
export const roundOf = ({ block, confirmedRound }: LocalMessage) => confirmedRound ?? block?.round;

/** Blocks are timed in whole seconds, and several can share one. */
const secondOf = ({ timestamp }: LocalMessage) => Math.floor(timestamp / 1000);
const compareMessages = (a: LocalMessage, b: LocalMessage): number =>
  secondOf(a) - secondOf(b) || (roundOf(a) ?? Infinity) - (roundOf(b) ?? Infinity) || 0;

/**
 * Puts messages among others that are in order. Anybody can have sent thousands of those for next to nothing: sorting
 * them all with each new one would stop a phone's screen.
 */
export function insertSorted(
  held: readonly LocalMessage[],
  added: readonly LocalMessage[],
): LocalMessage[] {
  const parts: LocalMessage[][] = [];
  let from = 0;
  for (const message of [...added].sort(compareMessages)) {
    const place = findInsertIndex(message, held);
    parts.push(held.slice(from, place), [message]);
    from = place;
  }
  return [...parts, held.slice(from)].flat();
}

/** Behind all that came no later. */
function findInsertIndex(message: LocalMessage, held: readonly LocalMessage[]): number {
  let [low, high] = [0, held.length];
  while (low < high) {
    const middle = (low + high) >> 1;
    if (compareMessages(held[middle]!, message) > 0) high = middle;
    else low = middle + 1;
  }
  return low;
}
