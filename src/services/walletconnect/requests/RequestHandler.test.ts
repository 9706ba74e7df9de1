/*
 * Drives a `RequestHandler` through its public methods, with stores in memory, a fake clock and
 * callbacks that record what would reach a dApp. `newHandler` builds one that is not open yet, and
 * `handlerWith` opens it before it receives requests. A restart is imitated by a second handler in
 * the same test: it shares nothing with the first but the storage, so it knows only what has been
 * written by then. Time moves only when a test advances it, which also lets pending promises and
 * writes finish.
 */
import { generalStorage } from '@/platform/storage/generalStorage';
import type { WalletConnectRequestEvent } from '@/services/walletconnect/types';
import { wait } from '@/utils/async/wait';
import { RequestHandler } from './RequestHandler';

// Jest hoists this call above the imports, so the storage module is already loaded with the stores
// in memory.
jest.mock('@/platform/storage/storeEngine', () =>
  jest.requireActual('~/tests/support/memoryStores'),
);

const request = (id: number, topic = 'a'): WalletConnectRequestEvent => ({
  id,
  topic,
  params: { request: { method: 'algo_signTxn', params: [] }, chainId: 'c' },
});

/**
 * A function, so that a rejected promise is created only when something is sent, and a new one for
 * each attempt.
 */
const failToSend = () => Promise.reject(new Error('offline'));

/**
 * By default every dApp still waits for its answers. Tests pass their own function to imitate a
 * closed connection.
 */
function newHandler(isAwaited = (_: { id: number }) => true) {
  const answers: string[] = [];
  const unanswered: number[] = [];
  const sendResult = jest.fn(
    async ({ id }: { id: number }, _: unknown) => void answers.push(`${id} signed`),
  );
  const sendError = jest.fn(
    async ({ id }: { id: number }, why: string) => void answers.push(`${id} ${why}`),
  );
  return {
    handler: new RequestHandler({
      // An answer is either an error message or a list of signatures, so its type alone decides
      // which of the two mocks records it.
      send: (request, answer) =>
        typeof answer === 'string' ? sendError(request, answer) : sendResult(request, answer),
      isAwaited,
      onCurrentChange() {},
      onUnanswered: (requests) => unanswered.push(...requests.map(({ id }) => id)),
    }),
    answers,
    unanswered,
    sendResult,
    sendError,
  };
}

/**
 * As the handler is open before the first request arrives, the first id becomes `current` at once
 * and the others wait behind it.
 */
async function handlerWith(...ids: number[]) {
  const created = newHandler();
  await created.handler.open();
  for (const id of ids) created.handler.receive(request(id));
  return created;
}

beforeEach(async () => {
  jest.useFakeTimers();
  for (const level of ['warn', 'error'] as const) jest.spyOn(console, level).mockReturnValue();
  // Lets work that the previous test left pending finish first. A late write could otherwise put
  // requests back after the storage has been cleared.
  await jest.advanceTimersByTimeAsync(0);
  await generalStorage.multiRemove(await generalStorage.getAllKeys());
});
afterEach(() => jest.clearAllTimers());

test('requests are shown one after another, and each gets one answer, even if it arrives or is answered repeatedly', async () => {
  const { handler, answers } = await handlerWith(1, 2, 1, 3, 2);
  expect(handler.current?.id).toBe(1);
  // Request 2 is known but still waits for its turn, and only the current request can be answered.
  await expect(handler.approve(request(2), [])).rejects.toThrow();
  // The first call sets the answer before it awaits anything. The other two therefore find an
  // answered request: the second `approve` throws and `reject` resolves to false.
  await Promise.allSettled([
    handler.approve(request(1), []),
    handler.approve(request(1), []),
    handler.reject(request(1)),
  ]);
  await Promise.allSettled([
    handler.reject(request(2)),
    handler.reject(request(2)),
    handler.approve(request(2), []),
  ]);
  await handler.approve(request(3), []);
  handler.receive(request(1));
  expect(handler.current).toBeUndefined();
  expect(answers).toEqual(['1 signed', '2 User rejected the request', '3 signed']);

  // The topic is part of the key, so id 1 of another connection is a new request although id 1 of
  // topic "a" is finished.
  handler.receive(request(1, 'another dApp'));
  expect(handler.current?.topic).toBe('another dApp');
});

test('different requests with the same id each get an answer, but a repeated message does not', async () => {
  const { handler, answers } = await handlerWith();
  // The keys are a/1/x, a/1/y and a/1/x again, so the third message is dropped and two requests
  // remain.
  for (const seal of ['x', 'y', 'x']) handler.receive({ ...request(1), seal });
  await handler.approve(handler.current!, []);
  await handler.reject(handler.current!);
  expect(handler.current).toBeUndefined();
  expect(answers).toEqual(['1 signed', '1 User rejected the request']);
});

test('after a rejection the next request is shown at once, and the rejection arrives when the phone is online again', async () => {
  const { handler, sendError } = await handlerWith(1, 2);
  sendError.mockImplementationOnce(failToSend);
  // Not awaited: `reject` moves on to request 2 before it returns its promise, while the answer
  // has yet to be sent.
  const arrived = handler.reject(request(1));
  expect(handler.current?.id).toBe(2);
  // The second attempt follows 5 s after the first, within the 8 s that `reject` waits for a
  // confirmation, so it resolves to true.
  await jest.advanceTimersByTimeAsync(5_000);
  expect(await arrived).toBe(true);
});

test('a rejection that was not delivered is sent after a restart, and the request is not shown again', async () => {
  const { handler: before, sendError } = await handlerWith(1, 2);
  // A promise that never settles stands for an app that is closed while it sends. The answer has
  // been written before that.
  sendError.mockReturnValueOnce(new Promise(() => {}));
  void before.reject(request(1));
  await jest.advanceTimersByTimeAsync(0);
  const { handler, answers } = newHandler();
  // Added before the stored requests are loaded. `load` lets the stored entry win, and that one
  // already has the answer.
  handler.receive(request(1)); // the dApp repeats it, as it has had no answer
  await handler.open();
  expect([handler.current?.id, handler.unansweredCount]).toEqual([2, 1]);
  await jest.advanceTimersByTimeAsync(0);
  expect(answers).toEqual(['1 User rejected the request']);
});

describe('signatures that can not be delivered immediately', () => {
  const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);

  /** Signs while the relay can't be reached, and waits until the user no longer has to. */
  async function signOffline(isAwaited?: () => boolean) {
    const created = newHandler(isAwaited);
    await created.handler.open();
    for (const id of [1, 2]) created.handler.receive(request(id));
    created.sendResult.mockImplementation(failToSend);
    // Awaiting this here would block for ever, as the clock stands still until `pass` is called.
    // It is returned inside an object for the same reason: a bare promise would be awaited by the
    // caller.
    const arrived = created.handler.approve(request(1), ['signed']);
    // The attempts at 0 s and 5 s fail, and at 8 s `approve` stops waiting. The next attempt is
    // due at 10 s.
    await pass(8_000);
    return { ...created, arrived };
  }

  test('let the next request be shown, can not be replaced by a rejection, and arrive once online', async () => {
    const { handler, answers, arrived, sendResult } = await signOffline();
    expect(await arrived).toBe('onItsWay');
    expect(await handler.reject(request(1))).toBe(false);
    handler.receive(request(1));
    expect([handler.current?.id, handler.unansweredCount]).toEqual([2, 1]);
    // Removes the failing implementation and the recorded calls. The mock then returns undefined,
    // which counts as delivered but adds nothing to `answers`.
    sendResult.mockReset();
    await pass(60_000);
    expect(sendResult.mock.calls).toEqual([[request(1), ['signed']]]);
    expect(answers).toEqual([]);
  });

  test('are sent after a restart, and the request is not shown again', async () => {
    const { handler: before } = await signOffline();
    const { handler, sendResult } = newHandler();
    handler.receive(request(1));
    handler.drop(() => true); // ignored, as the connections are not known before `open`
    await handler.open();
    await pass(0);
    // Once a request is answered, it is stored without its `params`, so only the id and the topic
    // are left after a restart.
    expect(sendResult.mock.calls).toEqual([[{ id: 1, topic: 'a' }, ['signed']]]);
    expect(handler.current?.id).toBe(2);
    await before.close();
  });

  test('can not be replaced by a rejection while they are being sent', async () => {
    const { handler, answers, sendResult } = await handlerWith(1);
    sendResult.mockImplementationOnce(failToSend);
    const arrived = handler.approve(request(1), []);
    // Request 1 is still the current one here, but it already has an answer, and this alone makes
    // `reject` return false.
    expect(await handler.reject(request(1))).toBe(false);
    await pass(5_000);
    expect(await arrived).toBe('received');
    expect(answers).toEqual(['1 signed']);
  });

  test('may have arrived if the dApp disconnects before it confirms them, but not if it did so before', async () => {
    let isAwaited = true;
    const { handler, sendResult, unanswered } = newHandler(() => isAwaited);
    await handler.open();
    for (const id of [1, 2]) handler.receive(request(id));
    // The connection closes during the attempt, so nobody can tell whether the signatures arrived.
    // For request 2 the check before the first attempt already fails, so nothing is sent and
    // `approve` throws.
    sendResult.mockImplementationOnce(async () => {
      isAwaited = false;
      throw new Error('The connection was closed');
    });
    expect(await handler.approve(request(1), ['signed'])).toBe('unclear');
    await expect(handler.approve(request(2), ['signed'])).rejects.toThrow('no longer waits');
    expect(sendResult).toHaveBeenCalledTimes(1);
    expect(unanswered).toEqual([]);
  });

  test('are no longer sent if the dApp does not wait for them, or after a reset', async () => {
    let isAwaited = true;
    const { handler, sendResult } = await signOffline(() => isAwaited);
    sendResult.mockClear();
    // The retry loop is asleep until 10 s. It checks again when it wakes up, and ends without
    // sending.
    isAwaited = false;
    await pass(60_000);
    expect(sendResult).not.toHaveBeenCalled();

    // Also empties the storage, so that the next handler does not load request 2 of this one.
    await handler.close();
    const other = await signOffline();
    await other.handler.close();
    other.sendResult.mockClear();
    await pass(60_000);
    expect(other.sendResult).not.toHaveBeenCalled();
    expect(await generalStorage.getAllKeys()).toEqual([]);
  });
});

test('the eleventh waiting request is refused, and so are those that wait too long, but never the current one', async () => {
  // Request 1 is shown, 2 to 11 fill the ten places in the queue, and 12 is refused at once.
  const { handler, answers } = await handlerWith(...Array.from({ length: 12 }, (_, i) => i + 1));
  await jest.advanceTimersByTimeAsync(60_000);
  expect(answers).toEqual([
    '12 Transaction request queue is full. Please process pending requests first.',
  ]);
  // A request expires when it is older than 60,000 ms, not when it is exactly that old, so one
  // more millisecond ends all ten.
  await jest.advanceTimersByTimeAsync(1);
  expect(answers.filter((answer) => answer.includes('expired'))).toHaveLength(10);
  expect([handler.current?.id, handler.unansweredCount]).toEqual([1, 1]);
});

test('thousands of requests that arrive at once are refused, and written only a few times', async () => {
  const write = jest.spyOn(generalStorage, 'multiSet');
  const { handler, sendError } = newHandler();
  sendError.mockImplementation(async ({ id }) => void (await wait(id))); // one after another, as over a real connection
  await handler.open();
  for (let id = 1; id <= 3_000; id++) handler.receive(request(id));
  await jest.advanceTimersByTimeAsync(3_000);
  // Of the 3,000 requests one is shown and ten wait, which leaves 2,989 to refuse.
  expect(sendError).toHaveBeenCalledTimes(2_989);
  expect(write.mock.calls.length).toBeLessThan(5);
});

test('the rejections of a dApp are counted although its other connection takes turns with this one', async () => {
  const { handler } = await handlerWith();
  for (let id = 1; id <= 10; id++) {
    // Odd ids use topic "a" and even ids "b", five each. Only an approval resets the counter.
    const next = request(id, id % 2 ? 'a' : 'b');
    handler.receive(next);
    await handler.reject(next);
  }
  expect(['a', 'b'].map((topic) => handler.rejections.countFor(topic))).toEqual([5, 5]);
});

test('a request that can not be written, as its lists are nested too deeply, does not keep others from being stored', async () => {
  const { handler: before } = await handlerWith(1);
  // `JSON.parse` can read this, but `JSON.stringify` is expected to fail on it. `toJson` then
  // leaves out request 2 alone, so 1 and 3 are found after the restart.
  const more = JSON.parse(`${'['.repeat(9_000)}${']'.repeat(9_000)}`);
  before.receive({ ...request(2), params: { ...request(2).params, more } as never });
  before.receive(request(3));
  await jest.advanceTimersByTimeAsync(0);
  const { handler } = await handlerWith();
  expect([handler.current?.id, handler.unansweredCount]).toEqual([1, 2]);
});

test('requests that end without an answer of the user are reported, also those from before a restart', async () => {
  const { handler, unanswered } = await handlerWith(1, 2, 3, 4);
  await handler.reject(request(1));
  // Also matches request 1, but the user has answered that one, so only 2 is reported. Request 3
  // is shown next and therefore does not expire with 4.
  handler.drop(({ id }) => id <= 2);
  expect(unanswered).toEqual([2]);
  await jest.advanceTimersByTimeAsync(60_001);
  expect(unanswered).toEqual([2, 4]);
  await jest.advanceTimersByTimeAsync(60_001);

  const restarted = newHandler(() => false);
  await restarted.handler.open();
  expect(restarted.unanswered).toEqual([3]);
  await restarted.handler.close();
  // Request 3 is still in the memory of the first handler. Unlike `drop`, `close` removes it
  // without reporting it.
  await handler.close();
  expect(unanswered).toEqual([2, 4]);
});

test('after a restart the same request is shown first, in whatever order they arrive again', async () => {
  const before = await handlerWith(1, 2);
  await jest.advanceTimersByTimeAsync(40_000);
  for (const id of [3, 4]) before.handler.receive(request(id));
  await jest.advanceTimersByTimeAsync(0);
  // Moves the clock without firing timers, so the first handler does not expire request 2 itself.
  // Requests 1 and 2 are now 70 s old, 3 and 4 are 30 s old.
  jest.setSystemTime(Date.now() + 30_000);

  const { handler, answers } = newHandler(({ id }) => id !== 4);
  // The stored order 1, 2, 3, 4 wins over this one, and 5 comes last. Then 4 is dropped as not
  // awaited, and 2 has waited for more than 60 s.
  for (const id of [5, 3, 2, 1]) handler.receive(request(id));
  await handler.open();
  const shown = [];
  while (handler.current) {
    shown.push(handler.current.id);
    await handler.approve(handler.current, []);
  }
  expect(shown).toEqual([1, 3, 5]);
  expect(answers[0]).toMatch(/^2 .*expired/);
});

test('requests that arrive before the handler is opened are stored too', async () => {
  await handlerWith(1);
  await jest.advanceTimersByTimeAsync(0);
  // Never opened. Its write runs after the load, so it holds request 1 as well and does not
  // overwrite it.
  newHandler().handler.receive(request(2));
  await jest.advanceTimersByTimeAsync(0);
  const { handler } = await handlerWith();
  expect([handler.current?.id, handler.unansweredCount]).toEqual([1, 2]);
});

test('the current request is refused after a restart if the app was closed for too long', async () => {
  await handlerWith(1);
  // The current request has no time limit while the app runs. At the start, one older than 15
  // minutes is treated as waiting, and so exceeds the limit of 60 s.
  await jest.advanceTimersByTimeAsync(15 * 60_000 + 1);
  const { handler, answers } = await handlerWith(1);
  expect(handler.current).toBeUndefined();
  expect(answers).toEqual([expect.stringMatching(/^1 .*expired/)]);
});

test('the requests and answers that earlier versions of the app have stored are read', async () => {
  const timestamp = Date.now();
  const store = (name: string, entry: object) =>
    generalStorage.setItem(`@walletconnect_${name}`, JSON.stringify([entry]));
  await store('transaction_queue', { ...request(3), timestamp });
  // Too old to wait in the queue, but young enough to be shown again as the first unanswered
  // request.
  await store('current_request', { ...request(2), timestamp: timestamp - 70_000 });
  // Here the request is nested and the answer is called `result`; `readEntry` accepts both forms.
  await store('given_answers', { request: request(1), result: ['signed'], timestamp });
  const { handler, answers } = await handlerWith(1, 2, 3);
  await jest.advanceTimersByTimeAsync(0);
  expect([handler.current?.id, handler.unansweredCount]).toEqual([2, 2]);
  expect(answers).toEqual(['1 signed']);
  expect(await generalStorage.getAllKeys()).toEqual(['@walletconnect_transaction_queue']);
});

// Each text fails at another step: the first is not JSON, the second has no `map`, and the third
// yields entries without a topic, which are filtered out.
test.each(['{', '{}', '[null, 7]'])('the invalid stored queue %s is ignored', async (text) => {
  await generalStorage.setItem('@walletconnect_transaction_queue', text);
  const { handler } = await handlerWith(1);
  expect([handler.current?.id, handler.unansweredCount]).toEqual([1, 1]);
});
