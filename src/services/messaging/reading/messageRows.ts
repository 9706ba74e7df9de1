import { getSupabaseClient } from '@/services/backend/client';
import type { MessageRow } from '@/services/backend/tables';
import { searchNotes } from '@/services/messaging/indexerNotes';
import type { NoteRow } from '@/services/messaging/types';
import { MESSAGE_NOTE_PREFIX } from '@/services/model/messagingConstants';
import { isValidAddress } from '@/utils/codecs/address';

export interface RowQuery {
  /** The address of the wallet's account. */
  owner: string;
  /** Only messages with this address. Without it, those of all conversations. */
  counterpart?: string;
  limit: number;
  beforeRound?: number;
  fromRound?: number;
  /** Also reads the chain if the back end has nothing, as it may have fallen behind. Only for all conversations. */
  asksChain?: boolean;
}

/** The most rows that the back end and the indexer return at once. */
export const MAX_ROWS = 1000;

interface Rows {
  rows: NoteRow[];
  /** The indexer's last round. Undefined if the rows are from the back end, so that the chain must confirm them. */
  reachedRound?: number;
}

/**
 * The newest rows, and the round before which the next page begins. That depends on all rows, including those that
 * can't be decrypted: a page without a readable message is not necessarily the last.
 */
export async function readRows(query: RowQuery): Promise<Rows & { beforeRound?: number }> {
  const { owner, counterpart = owner, limit } = query;
  // Validated because they are inserted into the text of a filter
  if (!isValidAddress(owner) || !isValidAddress(counterpart)) return { rows: [] };

  const { rows, reachedRound } = await queryBackend(query).catch((error) => {
    console.warn('[Messaging] The back end gave no messages:', error);
    return queryIndexer(query);
  });
  const rounds = rows.flatMap(({ round }) => round ?? []);
  const [lowest, highest] = [Math.min(...rounds), Math.max(...rounds)];
  // Also the last if the source ignores `beforeRound`, because it would return the same rows forever
  const isLast = rows.length < limit || highest >= (query.beforeRound ?? Infinity);
  if (isLast || rounds.length === 0) return { rows, reachedRound };
  // The limit may have cut off rows of the lowest round, so the next page begins with that round
  const complete = rows.filter(({ round }) => round !== lowest);
  if (lowest < highest) return { rows: complete, reachedRound, beforeRound: lowest + 1 };
  if (limit < MAX_ROWS) return readRows({ ...query, limit: MAX_ROWS });
  return { rows, beforeRound: lowest };
}

async function queryBackend(query: RowQuery): Promise<Rows> {
  const { owner, counterpart, limit, beforeRound, fromRound } = query;
  const client = await getSupabaseClient();
  if (!client) return queryIndexer(query);
  const parties = counterpart
    ? `and(sender.eq.${owner},receiver.eq.${counterpart}),and(sender.eq.${counterpart},receiver.eq.${owner})`
    : `sender.eq.${owner},receiver.eq.${owner}`;
  let request = client.from('messages').select('*').or(parties);
  if (beforeRound) request = request.lt('round', beforeRound);
  if (fromRound) request = request.gte('round', fromRound);
  const { data, error } = await request.order('round', { ascending: false }).limit(limit);
  if (error) throw new Error(error.message);
  const rows = (data as MessageRow[]).map((row) => ({
    id: String(row.txid),
    sender: row.sender,
    receiver: row.receiver,
    note: row.version === 2 ? String(row.note) : '',
    round: roundOf(row),
    timestamp: Number(row.timestamp) * 1000 || undefined,
  }));
  return { rows };
}

const roundOf = (row: MessageRow) => {
  const round = Number(row.round);
  return round > 0 && Number.isSafeInteger(round + 1) ? round : undefined;
};

/** The indexer can't filter by counterpart, so the rows of other conversations are included. */
function queryIndexer({ owner, limit, beforeRound, fromRound }: RowQuery): Promise<Rows> {
  return searchNotes({
    address: owner,
    prefix: MESSAGE_NOTE_PREFIX,
    limit,
    beforeRound,
    fromRound,
  });
}
