import { journal, type JournalEntry } from './journal';
import { joinInFlight, type OnSubmit } from './inFlight';

const entry: JournalEntry = {
  key: 'K',
  address: 'A',
  transactionId: 'ID',
  signed: [],
  sentAt: 1,
  state: 'submitted',
};

beforeEach(() => jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate'] }));
afterEach(() => jest.useRealTimers());

const silent = (onSubmit: OnSubmit) => {
  onSubmit({ entry, isEarlier: false });
  return new Promise<undefined>(() => {});
};

test('a network that stays silent holds nobody for more than a minute, and no equal request begins', async () => {
  await journal.add(entry);
  const again = jest.fn(silent);
  const first = joinInFlight({ key: 'K' }, silent);
  const second = joinInFlight({ key: 'K' }, again);
  await jest.advanceTimersByTimeAsync(60_000);
  expect(await first).toEqual({ status: 'unknown', transactionId: 'ID' });
  expect(await second).toEqual({ status: 'unknown', transactionId: 'ID' });

  await journal.advance('ID', 'taken');
  const third = joinInFlight({ key: 'K', callbacks: { signal: AbortSignal.abort() } }, again);
  expect(await third).toMatchObject({ status: 'sentEarlier', isConfirmed: false });
  expect(again).not.toHaveBeenCalled();
});

test('a signature that takes its time is waited for', async () => {
  const ended = jest.fn();
  const work = new Promise<undefined>((resolve) => setTimeout(resolve, 600_000));
  void joinInFlight({ key: 'L' }, () => work).then(ended);
  await jest.advanceTimersByTimeAsync(599_999);
  expect(ended).not.toHaveBeenCalled();
  await jest.advanceTimersByTimeAsync(1);
  expect(ended).toHaveBeenCalled();
});
