import { searchNotes } from '@/services/messaging/indexerNotes';
import type { NoteRow } from '@/services/messaging/types';
import { MESSAGE_NOTE_PREFIX } from '@/services/model/messagingConstants';
import { wait } from '@/utils/async/wait';
import { MAX_ROWS } from './messageRows';

/** The back end may tell of a block, and notify, a moment before the indexer has it. */
const INDEXER_LAG = 2_000;

interface Rounds {
  fromRound?: number;
  beforeRound?: number;
}

interface ChainRows {
  rows: NoteRow[];
  reachedRound?: number;
}

/** All messages from and to the account that the chain has in these rounds, once it has come as far as `awaited`. */
export async function readChain(
  address: string,
  rounds: Rounds,
  awaited: number,
): Promise<ChainRows> {
  const found = await read(address, rounds);
  if (awaited <= (found.reachedRound ?? Infinity)) return found;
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
