import { PinAttempts, pinAttempts } from './PinAttempts';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const right = async () => true;
const wrong = async () => false;
const unreadable = () => Promise.reject(new Error('The store is locked'));
const wait = (ms: number) => () => jest.advanceTimersByTime(ms);
const setClock = () => jest.setSystemTime(Date.now() + 86_400_000);
const five = [wrong, wrong, wrong, wrong, wrong];

test.each([
  ['four wrong ones leave a last try', [wrong, wrong, wrong, wrong], 1],
  ['five start the pause', five, 0],
  ['a right one ends the count', [wrong, wrong, wrong, wrong, right, wrong], 4],
  ['one that could not be checked is no attempt', [wrong, unreadable], 4],
  ['the right one does not end a pause', [...five, right], 0],
  ['nor does a changed clock', [...five, setClock, wait(29_999)], 0],
  ['its time does', [...five, wait(30_000)], 5],
  ['more tries do not prolong it', [...five, wait(20_000), wrong, wait(10_000)], 5],
  ['after it the count starts anew', [...five, wait(30_000), wrong], 4],
])('%s', async (_name, steps, left) => {
  const attempts = new PinAttempts();
  for (const step of steps) {
    if ([right, wrong, unreadable].includes(step as typeof right))
      await attempts.check(step as typeof right).catch(() => {});
    else step();
  }
  expect(attempts.left).toBe(left);
  expect(attempts.isPaused).toBe(left === 0);
});

test('guesses that nobody waits for count before the next one is checked', async () => {
  const verify = jest.fn(wrong);
  const attempts = new PinAttempts();
  await Promise.all(Array.from({ length: 8 }, () => attempts.check(verify)));
  expect(verify).toHaveBeenCalledTimes(5);
});

test('the right PIN on the lock screen frees the places inside', async () => {
  for (const guess of five) await pinAttempts.check(guess);
  await new PinAttempts().check(right);
  expect(pinAttempts.left).toBe(5);
});

test('who watches hears of the end of a pause, and not before it', async () => {
  const attempts = new PinAttempts();
  const heard: number[] = [];
  const stop = attempts.subscribe(() => heard.push(attempts.left));
  for (const guess of five) await attempts.check(guess);
  jest.advanceTimersByTime(30_000);
  expect(heard).toEqual([4, 3, 2, 1, 0, 5]);
  stop();
  expect(jest.getTimerCount()).toBe(0);
});

test('a timer that a changed clock has ended too early ends no pause', async () => {
  const attempts = new PinAttempts();
  let left = 5;
  attempts.subscribe(() => (left = attempts.left));
  const timer = jest.spyOn(globalThis, 'setTimeout');
  for (const guess of five) await attempts.check(guess);
  const early = timer.mock.lastCall![0] as () => void;
  jest.advanceTimersByTime(10_000);
  early();
  expect(left).toBe(0);
  jest.advanceTimersByTime(20_000);
  expect(left).toBe(5);
});
