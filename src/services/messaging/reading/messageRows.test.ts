import { fund, pay } from '~/devnet/actions';
import { person } from '~/devnet/people';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import { MESSAGE_NOTE_PREFIX } from '@/services/model/messagingConstants';

const { running, injectFault } = networkOnDevnet();
const own = person('reader').address;

test.each<[string, (row: Record<string, unknown>) => unknown]>([
  ['nothing', () => null],
  ['a row without a sender', ({ sender: _, ...row }) => row],
  ['a row without a note', ({ note: _, ...row }) => row],
  ['a note that is none', (row) => ({ ...row, note: '%' })],
  ['a note that is no text', (row) => ({ ...row, note: 7 })],
])(
  '%s among the rows of the chain hides neither its neighbours nor older pages',
  async (_, spoil) => {
    const chain = running.devnet.world.chains.zun;
    fund(chain, own, 10_000_000n);
    const ids = [1, 2, 3, 4].map(
      (i) => pay(chain, own, own, 0n, { note: MESSAGE_NOTE_PREFIX + String(i) }).id,
    );
    await injectFault({ kind: 'status', status: 400, path: '/backend/*' });
    const { readRows } = await import('./messageRows');
    const { fetch } = globalThis;
    jest.spyOn(globalThis, 'fetch').mockImplementation(async (url, options) => {
      const answer = await fetch(url, options);
      if (!String(url).includes('/v2/transactions')) return answer;
      const page = (await answer.json()) as { transactions: { id: string }[] };
      const transactions = page.transactions.map((row) => (row.id === ids[2] ? spoil(row) : row));
      return Response.json({ ...page, transactions });
    });
    const { rows, beforeRound } = await readRows({ own, limit: 3 });
    expect(rows.flatMap(({ id, note }) => (note ? id : []))).toEqual([ids[3]]);
    expect(beforeRound).toBeDefined();
    const older = await readRows({ own, limit: 3, beforeRound });
    expect(older.rows.map(({ id }) => id)).toContain(ids[1]);
  },
);
