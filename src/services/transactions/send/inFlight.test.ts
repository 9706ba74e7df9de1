import { journal, type JournalEntry } from './journal';
import { joinInFlight, type OnSubmit } from './inFlight';

const entry: JournalEntry = {
  key: 'K',
  address: 'A',
  transactionId: 'ID',
  signed: [],
  sentAt: 1,
  state: 'submitted',
  turn: 0,
};

beforeEach(() => jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate'] }));
afterEach(() => jest.useRealTimers());

const neverFinish = (onSubmit: OnSubmit) => {
  onSubmit({ entry, isEarlier: false });
  return new Promise<undefined>(() => {});
};

test('without a response the outcome is unknown after a minute, and no equal request is started', async () => {
  await journal.add(entry);
  const again = jest.fn(neverFinish);
  const first = joinInFlight({ key: 'K' }, neverFinish);
  const second = joinInFlight({ key: 'K' }, again);
  await jest.advanceTimersByTimeAsync(60_000);
  expect(await first).toEqual({ status: 'unknown', transactionId: 'ID' });
  expect(await second).toEqual({ status: 'unknown', transactionId: 'ID' });

  await journal.advance('ID', 'taken');
  const third = joinInFlight({ key: 'K', callbacks: { signal: AbortSignal.abort() } }, again);
  expect(await third).toMatchObject({ status: 'sentEarlier', isConfirmed: false });
  expect(again).not.toHaveBeenCalled();
});

test('signing has no time limit', async () => {
  const finished = jest.fn();
  const work = new Promise<undefined>((resolve) => setTimeout(resolve, 600_000));
  void joinInFlight({ key: 'L' }, () => work).then(finished);
  await jest.advanceTimersByTimeAsync(599_999);
  expect(finished).not.toHaveBeenCalled();
  await jest.advanceTimersByTimeAsync(1);
  expect(finished).toHaveBeenCalled();
});
