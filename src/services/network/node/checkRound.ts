import type { Indexer } from 'algosdk';

import { secondsOf } from '@/services/network/roundTime';
import { withTimeLimit } from '@/utils/async/withTimeLimit';

/** A transaction that is built this many rounds too early still ends within 1000 rounds, as the chain demands. */
const MAX_AHEAD = 500;
/** How much longer than the node each answer of the indexer may take. Some callers wait 3 seconds for all of it. */
const MAX_EXTRA_MS = 1_000;

/**
 * Passes on what a node answers, and rejects if the last round that it names is far ahead of the network. What is signed for
 * such a round would be refused now, and confirmed months later if somebody has kept it. Relies on the node alone if the
 * indexer doesn't answer.
 */
export async function checkRound<T>(
  asking: Promise<T>,
  roundOf: (answer: T) => number | bigint,
  indexer: Indexer,
): Promise<T> {
  const health = indexer
    .makeHealthCheck()
    .do()
    .catch(() => undefined);
  const answer = await asking;
  const indexed = await withTimeLimit(health, MAX_EXTRA_MS);
  if (!indexed) return answer;
  const ahead = Number(roundOf(answer)) - Number(indexed.round);
  if (ahead <= MAX_AHEAD) return answer;
  // The indexer may be behind itself. Then its latest block is as old as the missing rounds took, which varies
  const lookup = indexer
    .lookupBlock(indexed.round)
    .headerOnly(true)
    .do()
    .catch(() => undefined);
  const block = await withTimeLimit(lookup, MAX_EXTRA_MS);
  // By a slow clock, even an old block is of the future
  if (block && secondsOf(ahead) > 2 * Math.abs(Date.now() / 1000 - block.timestamp))
    throw new Error('The node that was asked is at another round than the network. Try again.');
  return answer;
}
