import { searchNotes } from '@/services/messaging/indexerNotes';
import type { NoteRow } from '@/services/messaging/types';
import { MESSAGE_NOTE_PREFIX } from '@/services/model/messagingConstants';
import { wait } from '@/utils/async/wait';
import { MOST_ROWS } from './messageRows';

/** The back end may tell of a block, and notify, a moment before the indexer has it. */
const INDEXER_LAG = 2_000;

/**
 * What the chain has under the ids of these rows. A note proves nothing about its author, as anybody can
 * encrypt one and name any sender in it: only the payment that carries it is signed.
 */
export async function onChain(own: string, claimed: readonly NoteRow[]): Promise<NoteRow[]> {
  const found = await search(own, claimed);
  if (found.length === claimed.length) return found;
  await wait(INDEXER_LAG);
  return search(own, claimed);
}

/** One request, unless more than a full answer was written to the account in those rounds. */
async function search(own: string, claimed: readonly NoteRow[]): Promise<NoteRow[]> {
  const missing = new Set(claimed.map(({ id }) => id));
  const rounds = claimed.map(({ round = 0 }) => round).filter(isRound);
  if (rounds.length === 0) return [];
  const found: NoteRow[] = [];
  let next: string | undefined;
  do {
    const page = await searchNotes({
      address: own,
      role: 'receiver',
      prefix: MESSAGE_NOTE_PREFIX,
      limit: MOST_ROWS,
      fromRound: Math.min(...rounds),
      beforeRound: Math.max(...rounds) + 1,
      next,
    });
    found.push(...page.rows.filter(({ id }) => missing.delete(id)));
    next = page.rows.length < MOST_ROWS ? undefined : page.next;
  } while (next && missing.size > 0);
  return found;
}

const isRound = (round: number) => round > 0 && Number.isSafeInteger(round + 1);
