/*
 * Runs sequences of PIN checks and time steps against the attempt counter and its lockout. Fake
 * timers drive both the timeouts and `performance.now()`, so 30 seconds pass at once.
 */
import { PinAttempts, pinAttempts } from './PinAttempts';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const right = async () => true;
const wrong = async () => false;
const unreadable = () => Promise.reject(new Error('The store is locked'));
const wait = (ms: number) => () => jest.advanceTimersByTime(ms);
/**
 * Moves the wall clock one day ahead without firing timers. The lockout is measured with
 * `performance.now()`, so it must not notice.
 */
const setClock = () => jest.setSystemTime(Date.now() + 86_400_000);
const five = [wrong, wrong, wrong, wrong, wrong];

// The last number is the attempts left. Five failures at 0 ms leave 1 ms of lockout at 29,999 and
// none at 30,000, when all five attempts return. A guess at 20 seconds is refused before it is
// timed, so the lockout still ends at 30.
test.each([
  ['four wrong PINs leave one attempt', [wrong, wrong, wrong, wrong], 1],
  ['five start a lockout', five, 0],
  ['the right PIN resets the count', [wrong, wrong, wrong, wrong, right, wrong], 4],
  ['a PIN that could not be checked does not count', [wrong, unreadable], 4],
  ['the right PIN does not end a lockout', [...five, right], 0],
  ['changing the clock does not end a lockout', [...five, setClock, wait(29_999)], 0],
  ['a lockout ends after 30 seconds', [...five, wait(30_000)], 5],
  ['further attempts do not prolong a lockout', [...five, wait(20_000), wrong, wait(10_000)], 5],
  ['after a lockout the count restarts', [...five, wait(30_000), wrong], 4],
])('%s', async (_name, steps, attemptsLeft) => {
  const attempts = new PinAttempts();
  for (const step of steps) {
    // Checks are told from time steps by identity. The rejection of `unreadable` is swallowed, as
    // only the count afterwards matters.
    if ([right, wrong, unreadable].includes(step as typeof right))
      await attempts.check(step as typeof right).catch(() => {});
    else step();
  }
  expect(attempts.attemptsLeft).toBe(attemptsLeft);
  expect(attempts.isLockedOut).toBe(attemptsLeft === 0);
});

// The checks are queued: the first five fail, and the other three find the lockout and return
// before they call `verify`.
test('parallel guesses cannot exceed the limit', async () => {
  const verify = jest.fn(wrong);
  const attempts = new PinAttempts();
  await Promise.all(Array.from({ length: 8 }, () => attempts.check(verify)));
  expect(verify).toHaveBeenCalledTimes(5);
});

// Uses the shared counter, which a successful check on any other instance resets too.
test('the right PIN on the lock screen ends a lockout inside the app', async () => {
  for (const guess of five) await pinAttempts.check(guess);
  await new PinAttempts().check(right);
  expect(pinAttempts.attemptsLeft).toBe(5);
});

// Each failure notifies once, giving 4 to 0, and the lockout timer adds the final 5. That timer
// runs only while somebody listens.
test('listeners are called for each wrong PIN and at the end of a lockout', async () => {
  const attempts = new PinAttempts();
  const calls: number[] = [];
  const unsubscribe = attempts.subscribe(() => calls.push(attempts.attemptsLeft));
  for (const guess of five) await attempts.check(guess);
  jest.advanceTimersByTime(30_000);
  expect(calls).toEqual([4, 3, 2, 1, 0, 5]);
  unsubscribe();
  expect(jest.getTimerCount()).toBe(0);
});

test('a timer that fires too early, because the clock was changed, does not end a lockout', async () => {
  const attempts = new PinAttempts();
  let left = 5;
  attempts.subscribe(() => (left = attempts.attemptsLeft));
  const timer = jest.spyOn(globalThis, 'setTimeout');
  for (const guess of five) await attempts.check(guess);
  // The spy still calls through, so the lockout's callback can be run by hand at 10 seconds. It
  // must find 20 seconds left and start the timer again for them.
  const onTimer = timer.mock.lastCall![0] as () => void;
  jest.advanceTimersByTime(10_000);
  onTimer();
  expect(left).toBe(0);
  jest.advanceTimersByTime(20_000);
  expect(left).toBe(5);
});
