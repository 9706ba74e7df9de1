import { appStorage } from '@/platform/storage/appStorage';
import type { WalletConnectRequestEvent } from '@/services/walletconnect/types';
import { RequestDesk } from './RequestDesk';

jest.mock('@/platform/storage/storeEngine', () =>
  jest.requireActual('~/tests/support/memoryStores'),
);

const request = (id: number, topic = 'a'): WalletConnectRequestEvent => ({
  id,
  topic,
  params: { request: { method: 'algo_signTxn', params: [] }, chainId: 'c' },
});

const lost = () => Promise.reject(new Error('offline'));

function newDesk(isAwaited = (_: { id: number }) => true) {
  const answers: string[] = [];
  const sendResult = jest.fn(
    async ({ id }: { id: number }, _: unknown) => void answers.push(`${id} signed`),
  );
  const sendError = jest.fn(
    async ({ id }: { id: number }, why: string) => void answers.push(`${id} ${why}`),
  );
  return {
    desk: new RequestDesk({
      send: (request, answer) =>
        typeof answer === 'string' ? sendError(request, answer) : sendResult(request, answer),
      isAwaited,
      onTurn() {},
    }),
    answers,
    sendResult,
    sendError,
  };
}

async function deskWith(...ids: number[]) {
  const made = newDesk();
  await made.desk.open();
  for (const id of ids) made.desk.receive(request(id));
  return made;
}

beforeEach(async () => {
  jest.useFakeTimers();
  for (const level of ['warn', 'error'] as const) jest.spyOn(console, level).mockReturnValue();
  await jest.advanceTimersByTimeAsync(0);
  await appStorage.multiRemove(await appStorage.getAllKeys());
});
afterEach(() => jest.clearAllTimers());

test('requests take turns, and each gets one answer however often it is reported or answered', async () => {
  const { desk, answers } = await deskWith(1, 2, 1, 3, 2);
  expect(desk.current?.id).toBe(1);
  await expect(desk.approve(request(2), [])).rejects.toThrow();
  await Promise.allSettled([
    desk.approve(request(1), []),
    desk.approve(request(1), []),
    desk.reject(request(1)),
  ]);
  await Promise.allSettled([
    desk.reject(request(2)),
    desk.reject(request(2)),
    desk.approve(request(2), []),
  ]);
  await desk.approve(request(3), []);
  desk.receive(request(1));
  expect(desk.current).toBeUndefined();
  expect(answers).toEqual(['1 signed', '2 User rejected the request', '3 signed']);

  desk.receive(request(1, 'another dApp'));
  expect(desk.current?.topic).toBe('another dApp');
});

test('requests that a dApp gives one id each get an answer, a repeated message does not', async () => {
  const { desk, answers } = await deskWith();
  for (const seal of ['x', 'y', 'x']) desk.receive({ ...request(1), seal });
  await desk.approve(desk.current!, []);
  await desk.reject(desk.current!);
  expect(desk.current).toBeUndefined();
  expect(answers).toEqual(['1 signed', '1 User rejected the request']);
});

test('a rejection ends the turn at once, and arrives when the connection is back', async () => {
  const { desk, sendError } = await deskWith(1, 2);
  sendError.mockImplementationOnce(lost);
  const arrived = desk.reject(request(1));
  expect(desk.current?.id).toBe(2);
  await jest.advanceTimersByTimeAsync(5_000);
  expect(await arrived).toBe(true);
});

test('a refusal that was still on its way is sent by the next run, which asks nobody again', async () => {
  const { desk: before, sendError } = await deskWith(1, 2);
  sendError.mockReturnValueOnce(new Promise(() => {}));
  void before.reject(request(1));
  await jest.advanceTimersByTimeAsync(0);
  const { desk, answers } = newDesk();
  desk.receive(request(1)); // it has had no answer yet
  await desk.open();
  expect([desk.current?.id, desk.unansweredCount]).toEqual([2, 1]);
  await jest.advanceTimersByTimeAsync(0);
  expect(answers).toEqual(['1 User rejected the request']);
});

describe('signatures that the dApp does not get at once', () => {
  const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);

  /** The relay is away, and whoever has signed has waited long enough. */
  async function signOffline(isAwaited?: () => boolean) {
    const made = newDesk(isAwaited);
    await made.desk.open();
    for (const id of [1, 2]) made.desk.receive(request(id));
    made.sendResult.mockImplementation(lost);
    const arrived = made.desk.approve(request(1), ['signed']);
    await pass(8_000);
    return { ...made, arrived };
  }

  test('end the turn, can not be refused, and arrive when it is back', async () => {
    const { desk, answers, arrived, sendResult } = await signOffline();
    expect(await arrived).toBe(false);
    expect(await desk.reject(request(1))).toBe(false);
    desk.receive(request(1));
    expect([desk.current?.id, desk.unansweredCount]).toEqual([2, 1]);
    sendResult.mockReset();
    await pass(60_000);
    expect(sendResult.mock.calls).toEqual([[request(1), ['signed']]]);
    expect(answers).toEqual([]);
  });

  test('are sent by the next run, which asks nobody again', async () => {
    const { desk: before } = await signOffline();
    const { desk, sendResult } = newDesk();
    desk.receive(request(1));
    desk.drop(() => true); // as when no connection is known yet
    await desk.open();
    await pass(0);
    expect(sendResult.mock.calls).toEqual([[{ id: 1, topic: 'a' }, ['signed']]]);
    expect(desk.current?.id).toBe(2);
    await before.close();
  });

  test('can not be refused while they are on their way, even by leaving', async () => {
    const { desk, answers, sendResult } = await deskWith(1);
    sendResult.mockImplementationOnce(lost);
    const arrived = desk.approve(request(1), []);
    expect(await desk.reject(request(1))).toBe(false);
    await pass(5_000);
    expect(await arrived).toBe(true);
    expect(answers).toEqual(['1 signed']);
  });

  test('are given up once nobody waits for them, and after a reset', async () => {
    let isAwaited = true;
    const { desk, sendResult } = await signOffline(() => isAwaited);
    sendResult.mockClear();
    isAwaited = false;
    await pass(60_000);
    expect(sendResult).not.toHaveBeenCalled();

    await desk.close();
    const other = await signOffline();
    await other.desk.close();
    other.sendResult.mockClear();
    await pass(60_000);
    expect(other.sendResult).not.toHaveBeenCalled();
    expect(await appStorage.getAllKeys()).toEqual([]);
  });
});

test('the eleventh to wait is refused, those that wait too long as well, the one being read never', async () => {
  const { desk, answers } = await deskWith(...Array.from({ length: 12 }, (_, i) => i + 1));
  await jest.advanceTimersByTimeAsync(60_000);
  expect(answers).toEqual([
    '12 Transaction request queue is full. Please process pending requests first.',
  ]);
  await jest.advanceTimersByTimeAsync(1);
  expect(answers.filter((answer) => answer.includes('expired'))).toHaveLength(10);
  expect([desk.current?.id, desk.unansweredCount]).toEqual([1, 1]);
});

test('after a restart the same request is on top, whatever else reports it', async () => {
  const before = await deskWith(1, 2);
  await jest.advanceTimersByTimeAsync(40_000);
  for (const id of [3, 4]) before.desk.receive(request(id));
  await jest.advanceTimersByTimeAsync(0);
  jest.setSystemTime(Date.now() + 30_000);

  const { desk, answers } = newDesk(({ id }) => id !== 4);
  for (const id of [5, 3, 2, 1]) desk.receive(request(id));
  await desk.open();
  const turns = [];
  while (desk.current) {
    turns.push(desk.current.id);
    await desk.approve(desk.current, []);
  }
  expect(turns).toEqual([1, 3, 5]);
  expect(answers[0]).toMatch(/^2 .*expired/);
});

test('what comes before anything has its turn outlives the app as well', async () => {
  await deskWith(1);
  await jest.advanceTimersByTimeAsync(0);
  newDesk().desk.receive(request(2));
  await jest.advanceTimersByTimeAsync(0);
  const { desk } = await deskWith();
  expect([desk.current?.id, desk.unansweredCount]).toEqual([1, 2]);
});

test('a request that was on top when the app was closed long ago is refused, not shown', async () => {
  await deskWith(1);
  await jest.advanceTimersByTimeAsync(15 * 60_000 + 1);
  const { desk, answers } = await deskWith(1);
  expect(desk.current).toBeUndefined();
  expect(answers).toEqual([expect.stringMatching(/^1 .*expired/)]);
});

test('what earlier versions of the app have stored is taken over', async () => {
  const timestamp = Date.now();
  const store = (name: string, entry: object) =>
    appStorage.setItem(`@walletconnect_${name}`, JSON.stringify([entry]));
  await store('transaction_queue', { ...request(3), timestamp });
  await store('current_request', { ...request(2), timestamp: timestamp - 70_000 });
  await store('given_answers', { request: request(1), result: ['signed'], timestamp });
  const { desk, answers } = await deskWith(1, 2, 3);
  await jest.advanceTimersByTimeAsync(0);
  expect([desk.current?.id, desk.unansweredCount]).toEqual([2, 2]);
  expect(answers).toEqual(['1 signed']);
  expect(await appStorage.getAllKeys()).toEqual(['@walletconnect_transaction_queue']);
});

test.each(['{', '{}', '[null, 7]'])('a stored queue of %s counts as empty', async (text) => {
  await appStorage.setItem('@walletconnect_transaction_queue', text);
  const { desk } = await deskWith(1);
  expect([desk.current?.id, desk.unansweredCount]).toEqual([1, 1]);
});
