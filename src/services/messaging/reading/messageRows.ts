import { getSupabaseClient } from '@/services/backend/client';
import type { MessageRow } from '@/services/backend/tables';
import { searchNotes } from '@/services/messaging/indexerNotes';
import type { NoteRow } from '@/services/messaging/types';
import { MESSAGE_NOTE_PREFIX } from '@/services/model/messagingConstants';
import { isValidAddress } from '@/utils/codecs/address';

export interface RowQuery {
  own: string;
  /** Absent: with anybody. */
  counterpart?: string;
  limit: number;
  beforeRound?: number;
  fromRound?: number;
}

/** Neither source gives more in one answer. */
export const MAX_ROWS = 1000;

interface Rows {
  rows: NoteRow[];
  /** Of the indexer. Absent: these are the back end's words, which the chain has yet to bear out. */
  reachedRound?: number;
}

/**
 * The newest rows, and where the next older ones begin. That is told by all rows, whatever becomes of
 * them: a page may hold nothing that can be opened, and still not be the last.
 */
export async function readRows(query: RowQuery): Promise<Rows & { beforeRound?: number }> {
  const { own, counterpart = own, limit } = query;
  // They become part of a filter's text
  if (!isValidAddress(own) || !isValidAddress(counterpart)) return { rows: [] };

  const { rows, reachedRound } = await queryBackend(query).catch((error) => {
    console.warn('[Messaging] The back end gave no messages:', error);
    return queryIndexer(query);
  });
  const rounds = rows.flatMap(({ round }) => round ?? []);
  const [lowest, highest] = [Math.min(...rounds), Math.max(...rounds)];
  // A source that ignores the bound would be asked the same for ever
  const isLast = rows.length < limit || highest >= (query.beforeRound ?? Infinity);
  if (isLast || rounds.length === 0) return { rows, reachedRound };
  // The limit may have cut through the lowest round, so all of that one is left to the next page
  const whole = rows.filter(({ round }) => round !== lowest);
  if (lowest < highest) return { rows: whole, reachedRound, beforeRound: lowest + 1 };
  if (limit < MAX_ROWS) return readRows({ ...query, limit: MAX_ROWS });
  return { rows, reachedRound, beforeRound: lowest };
}

async function queryBackend(query: RowQuery): Promise<Rows> {
  const { own, counterpart, limit, beforeRound, fromRound } = query;
  const client = await getSupabaseClient();
  if (!client) return queryIndexer(query);
  const parties = counterpart
    ? `and(sender.eq.${own},receiver.eq.${counterpart}),and(sender.eq.${counterpart},receiver.eq.${own})`
    : `sender.eq.${own},receiver.eq.${own}`;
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

/** It can't be asked for one counterpart: the others' rows come too. */
function queryIndexer({ own, limit, beforeRound, fromRound }: RowQuery): Promise<Rows> {
  return searchNotes({ address: own, prefix: MESSAGE_NOTE_PREFIX, limit, beforeRound, fromRound });
}
