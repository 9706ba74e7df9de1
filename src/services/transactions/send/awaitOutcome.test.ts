import { awaitOutcome } from './awaitOutcome';
import { journal, type JournalEntry } from './journal';

const entry: JournalEntry = {
  key: 'K',
  address: 'A',
  transactionId: 'ID',
  signed: [],
  sentAt: 1,
  state: 'submitted',
  turn: 0,
};

test.each([
  ['submitted', { status: 'unknown' }],
  ['taken', { status: 'sent', isConfirmed: false }],
] as const)(
  'without a response for a minute, the outcome of what was %s is what is known by then',
  async (state, outcome) => {
    jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate'] });
    await journal.clear();
    await journal.add({ ...entry, state }, entry);
    const waiting = awaitOutcome(entry, new Promise(() => {}));
    await jest.advanceTimersByTimeAsync(60_000);
    expect(await waiting).toEqual({ transactionId: 'ID', ...outcome });
    jest.useRealTimers();
  },
);
