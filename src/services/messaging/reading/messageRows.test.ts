import { fund, pay } from '~/devnet/actions';
import { person } from '~/devnet/people';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import { MESSAGE_NOTE_PREFIX } from '@/services/model/messagingConstants';

const { running, injectFault } = networkOnDevnet();
const owner = person('reader').address;

test.each<[string, (row: Record<string, unknown>) => unknown]>([
  ['nothing', () => null],
  ['a row without a sender', ({ sender: _, ...row }) => row],
  ['a row without a note', ({ note: _, ...row }) => row],
  ['a note that is not Base64', (row) => ({ ...row, note: '%' })],
  ['a note that is not a string', (row) => ({ ...row, note: 7 })],
])(
  '%s in the indexer’s response hides neither the other messages nor older pages',
  async (_, makeInvalid) => {
    const chain = running.devnet.world.chains.zun;
    fund(chain, owner, 10_000_000n);
    const ids = [1, 2, 3, 4].map(
      (i) => pay(chain, owner, owner, 0n, { note: MESSAGE_NOTE_PREFIX + String(i) }).id,
    );
    await injectFault({ kind: 'status', status: 400, path: '/backend/*' });
    const { readRows } = await import('./messageRows');
    const { fetch } = globalThis;
    jest.spyOn(globalThis, 'fetch').mockImplementation(async (url, options) => {
      const response = await fetch(url, options);
      if (!String(url).includes('/v2/transactions')) return response;
      const page = (await response.json()) as { transactions: { id: string }[] };
      const transactions = page.transactions.map((row) =>
        row.id === ids[2] ? makeInvalid(row) : row,
      );
      return Response.json({ ...page, transactions });
    });
    const { rows, beforeRound } = await readRows({ owner, limit: 3 });
    expect(rows.flatMap(({ id, note }) => (note ? id : []))).toEqual([ids[3]]);
    expect(beforeRound).toBeDefined();
    const older = await readRows({ owner, limit: 3, beforeRound });
    expect(older.rows.map(({ id }) => id)).toContain(ids[1]);
  },
);
