import type { ChatMessage, NoteRow, SendAttempt } from '@/services/messaging/types';

export interface HeldMessage extends ChatMessage {
  /** Of an own message, until it is known to be sent. */
  attempt?: SendAttempt;
  /** Where the chain has an own message. */
  block?: Pick<NoteRow, 'round' | 'timestamp'>;
}

/** Where the chain has it, if that is known. */
export const roundOf = ({ block, confirmedRound }: HeldMessage) => confirmedRound ?? block?.round;

/** Blocks are timed in whole seconds, and several can share one. */
const secondOf = ({ timestamp }: HeldMessage) => Math.floor(timestamp / 1000);
const inOrder = (a: HeldMessage, b: HeldMessage): number =>
  secondOf(a) - secondOf(b) || (roundOf(a) ?? Infinity) - (roundOf(b) ?? Infinity) || 0;

/**
 * Puts messages among others that are in order. Anybody can have sent thousands of those for next to nothing: sorting
 * them all with each new one would stop a phone's screen.
 */
export function insert(held: readonly HeldMessage[], added: readonly HeldMessage[]): HeldMessage[] {
  const parts: HeldMessage[][] = [];
  let from = 0;
  for (const message of [...added].sort(inOrder)) {
    const place = placeOf(message, held);
    parts.push(held.slice(from, place), [message]);
    from = place;
  }
  return [...parts, held.slice(from)].flat();
}

/** Behind all that came no later. */
function placeOf(message: HeldMessage, held: readonly HeldMessage[]): number {
  let [low, high] = [0, held.length];
  while (low < high) {
    const middle = (low + high) >> 1;
    if (inOrder(held[middle]!, message) > 0) high = middle;
    else low = middle + 1;
  }
  return low;
}
