/*
 * Runs the client against scripted replies and a fake clock, and checks the times of the requests
 * as well as the outcome. `serve` replaces `fetch` and records when each request arrives, so a
 * test can prove both that a retry happened and that none did.
 */
import { SnowballApiService } from './SnowballApiService';

const MINUTE = 60_000;
const request = { inputToken: 0, outputToken: 7, amount: '1', address: 'A' };
type Reply = [status: number, body: string] | 'unreachable' | 'silent';

/** Answers the requests in order. Returns the list of their times, which is filled as they arrive. */
function serve(...replies: Reply[]): number[] {
  const start = Date.now();
  const times: number[] = [];
  jest.spyOn(globalThis, 'fetch').mockImplementation(async (_, options) => {
    // `push` returns the new length, so the same expression records the time and gives the index
    // of the reply.
    const reply = replies[times.push(Date.now() - start) - 1]!;
    if (reply === 'unreachable') throw new TypeError('Network request failed');
    if (reply !== 'silent') return new Response(reply[1], { status: reply[0], statusText: 'Text' });
    const { signal } = options!;
    // Stays pending until the client aborts the request, and then fails with the signal's reason.
    return new Promise((_, fail) => signal!.addEventListener('abort', () => fail(signal!.reason)));
  });
  return times;
}

beforeEach(() => {
  jest.useFakeTimers({ doNotFake: ['nextTick', 'queueMicrotask', 'setImmediate'] });
  jest.spyOn(console, 'error').mockReturnValue();
});
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

const busy: Reply = [503, '{}'];

// The delays of 1, 2 and 3 seconds add up to requests at 0, 1000, 3000 and 6000 ms.
test.each<[string, Reply[], number[], object]>([
  [
    'temporary errors',
    [busy, 'unreachable', busy, [200, '{"route":{}}']],
    [0, 1000, 3000, 6000],
    { route: {} },
  ],
  [
    'a permanent server error',
    [busy, busy, busy, busy],
    [0, 1000, 3000, 6000],
    { statusCode: 503 },
  ],
  ['a refusal', [[400, '{"message":"No route"}']], [0], { message: 'No route', statusCode: 400 }],
  ['a page that is not JSON', [[404, '<html>']], [0], { message: 'HTTP 404: Text' }],
  [
    'a truncated response',
    [[200, '{"quo'], 'unreachable', [200, '{"route":{}}']],
    [0, 1000, 3000],
    { route: {} },
  ],
  ['a timeout', ['silent'], [0], { name: 'SnowballApiError' }],
])('a quote request handles %s', async (_, replies, attempts, outcome) => {
  const times = serve(...replies);
  // The rejection is turned into a value at once. Otherwise it would count as unhandled while the
  // clock is being advanced.
  const result = new SnowballApiService().getQuote(request).catch((error) => error);
  await jest.advanceTimersByTimeAsync(MINUTE);
  expect(await result).toMatchObject(outcome);
  expect(times).toEqual(attempts);
});

test('the token list is cached for 15 minutes, and used longer if it can’t be loaded again', async () => {
  const times = serve([200, '{"tokens":[{"id":"7"}]}'], [400, ''], [200, '{"tokens":null}']);
  const client = new SnowballApiService();
  // The lookups happen at minutes 0, 14, 16 and 17. At 14 the cache is still valid. At 16 loading
  // fails with a 400, so the old token is used and the expiry isn't extended. That is why 17
  // brings another request, whose answer without a list also leaves the old token in place.
  for (const minutes of [0, 14, 2, 1]) {
    jest.advanceTimersByTime(minutes * MINUTE);
    expect(await client.getTokenById(7)).toEqual({ id: 7 });
  }
  expect(times).toEqual([0, 16 * MINUTE, 17 * MINUTE]);
});
