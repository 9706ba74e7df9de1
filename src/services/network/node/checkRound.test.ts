import type { Indexer } from 'algosdk';

import { unlessSlow } from '@/utils/async/unlessSlow';
import { checkRound } from './checkRound';

const HOUR_S = 3600;
const HOUR = 1286; // rounds

/** The indexer's latest block is the one of round 5,000,000. It may not answer at all, or not know that block. */
const indexerWith = (ageOfBlock: number, answers = true, hasBlock = answers) => {
  const reply = async (isAnswered: boolean, answer: object) => {
    if (isAnswered) return answer;
    throw new Error('Service unavailable');
  };
  const timestamp = Date.now() / 1000 - ageOfBlock;
  return {
    makeHealthCheck: () => ({ do: () => reply(answers, { round: 5_000_000n }) }),
    lookupBlock: () => ({ headerOnly: () => ({ do: () => reply(hasBlock, { timestamp }) }) }),
  } as unknown as Indexer;
};
const hangingLookup = { headerOnly: () => ({ do: () => new Promise(() => {}) }) };

test.each([
  ['a little further than the indexer', 20, indexerWith(3), true],
  ['months ahead', 2000 * HOUR, indexerWith(3), false],
  ['half an hour ahead', HOUR / 2, indexerWith(3), false],
  [
    'a day further than an indexer that has stood still since',
    24 * HOUR,
    indexerWith(24 * HOUR_S),
    true,
  ],
  ['months ahead while the indexer is a day behind', 2000 * HOUR, indexerWith(24 * HOUR_S), false],
  ['anywhere while the indexer does not answer', 2000 * HOUR, indexerWith(3, false), true],
  [
    'a day further than an indexer that can’t say when it has stopped',
    24 * HOUR,
    indexerWith(24 * HOUR_S, true, false),
    true,
  ],
  [
    'a day further than an indexer that hangs when it is asked for a block',
    24 * HOUR,
    { ...indexerWith(24 * HOUR_S), lookupBlock: () => hangingLookup } as unknown as Indexer,
    true,
  ],
  ['an hour further than the indexer, by a clock that is slow', HOUR, indexerWith(-HOUR_S), true],
])('a node that is %s', async (_, ahead, indexer, isBelieved) => {
  const answer = { lastRound: 5_000_000 + ahead };
  const checked = checkRound(Promise.resolve(answer), ({ lastRound }) => lastRound, indexer);
  await (isBelieved
    ? expect(unlessSlow(checked)).resolves.toBe(answer)
    : expect(checked).rejects.toThrow('another round'));
});
