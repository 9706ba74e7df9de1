import { journalEntry } from '~/tests/support/journalEntry';
import { journal } from '@/services/transactions/send/journal/journal';
import { noteStatus } from '@/services/transactions/send/journal/noteStatus';
import { tellOutcome } from './tellOutcome';

jest.mock('@/utils/async/wait', () => ({ wait: async () => {} }));

test.each(['unknown', 'pending'] as const)(
  'without a response for a minute, the outcome of what is %s is what is known by then',
  async (status) => {
    jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate'] });
    await journal.clear();
    const entry = journalEntry({ status });
    await journal.add(entry);
    const waiting = tellOutcome(entry, new Promise(() => {}));
    await jest.advanceTimersByTimeAsync(60_000 + 3_000); // and what it may take to read details
    expect(await waiting).toEqual({ transactionId: 'ID', status });
    jest.useRealTimers();
  },
);

test('what is noted as told is what the user reads, although the payment is confirmed at that moment', async () => {
  await journal.clear();
  const entry = journalEntry({ status: 'refused' });
  await journal.add(entry);
  const { findAll } = journal;
  jest.spyOn(journal, 'findAll').mockImplementationOnce(async () => {
    const all = await findAll();
    await noteStatus(entry, 'confirmed');
    return all;
  });
  expect(await tellOutcome(entry, Promise.resolve())).toMatchObject({ status: 'refused' });
  expect(await journal.findById('ID')).toMatchObject({ status: 'confirmed', told: 'failed' });
});
