import { searchNotes } from '@/services/messaging/indexerNotes';
import type { NoteRow } from '@/services/messaging/types';
import { MESSAGE_NOTE_PREFIX } from '@/services/model/messagingConstants';
import { wait } from '@/utils/async/wait';
import { MAX_ROWS } from './messageRows';

/** Milliseconds. The back end may know a block a moment before the indexer. */
const INDEXER_LAG = 2_000;

interface Rounds {
  fromRound?: number;
  beforeRound?: number;
}

interface ChainRows {
  rows: NoteRow[];
  reachedRound?: number;
}

/**
 * All messages from and to the account in these rounds, from the indexer. Tries a second time if the indexer hasn't
 * reached `expectedRound` yet.
 */
export async function readChain(
  address: string,
  rounds: Rounds,
  expectedRound: number,
): Promise<ChainRows> {
  const result = await read(address, rounds);
  if (expectedRound <= (result.reachedRound ?? Infinity)) return result;
  await wait(INDEXER_LAG);
  return read(address, rounds);
}

async function read(address: string, rounds: Rounds): Promise<ChainRows> {
  const search = { address, prefix: MESSAGE_NOTE_PREFIX, limit: MAX_ROWS, ...rounds };
  const first = await searchNotes(search);
  const rows = [...first.rows];
  let page = first;
  while (page.next && page.rows.length === MAX_ROWS) {
    page = await searchNotes({ ...search, next: page.next });
    rows.push(...page.rows);
  }
  return { rows, reachedRound: first.reachedRound };
}
