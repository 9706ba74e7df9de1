import { awaitOutcome } from './awaitOutcome';
import { journal } from './journal';
import type { JournalEntry } from './journalEntry';

const entry: JournalEntry = {
  key: 'K',
  address: 'A',
  transactionId: 'ID',
  signed: [],
  sentAt: 1,
  status: 'unknown',
};

test.each(['unknown', 'pending'] as const)(
  'without a response for a minute, the outcome of what is %s is what is known by then',
  async (status) => {
    jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate'] });
    await journal.clear();
    await journal.add({ ...entry, status }, entry);
    const waiting = awaitOutcome(entry, new Promise(() => {}));
    await jest.advanceTimersByTimeAsync(60_000);
    expect(await waiting).toEqual({ transactionId: 'ID', status });
    jest.useRealTimers();
  },
);
