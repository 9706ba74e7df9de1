import { secureStorage, storage } from '@/platform/adapters';
import { TransactionTracker } from './sendingLog';

const HOUR = 3_600_000;
const send = (to = 'B', amount = 5n) =>
  TransactionTracker.recordTransaction(`id${Math.random()}`, 'A', to, amount);
const check = (to = 'C', amount = 1n) => TransactionTracker.validateNewTransaction('A', to, amount);

beforeEach(async () => {
  jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate', 'queueMicrotask'], now: 1e12 });
  await storage.multiRemove(await storage.getAllKeys());
});
afterEach(() => jest.useRealTimers());

it('counts sends that complete together, and limits them by the hour and the day', async () => {
  await Promise.all(Array.from({ length: 20 }, (_, i) => send(`B${i}`)));
  expect(await check()).toContain('Transaction rate limit exceeded');

  for (let hour = 1; hour < 5; hour++) {
    jest.setSystemTime(Date.now() + HOUR + 1);
    expect(await check()).toEqual([]);
    await Promise.all(Array.from({ length: 20 }, (_, i) => send(`B${i}`)));
  }
  jest.setSystemTime(Date.now() + HOUR + 1);
  expect(await check()).toEqual(['Daily transaction limit exceeded']);
});

it('notices repetition within five minutes', async () => {
  await Promise.all([send(), send(), send()]);
  const identical = 'Multiple identical transactions detected. Please wait before retrying.';
  expect(await check('B', 5n)).toEqual([identical]);
  expect(await check('B', 6n)).toEqual([]);
  await Promise.all(Array.from({ length: 7 }, (_, i) => send(`B${i}`)));
  expect(await check('B', 6n)).toEqual([
    'Too many transactions in short period. Please wait before retrying.',
  ]);
  jest.setSystemTime(Date.now() + 300_000);
  expect(await check('B', 5n)).toEqual([]);
});

it('forgets the payments of a deleted account, which count all the same', async () => {
  await Promise.all(Array.from({ length: 20 }, () => send()));
  await TransactionTracker.forgetAccount('A');
  expect(await TransactionTracker.getTransactionCache()).toEqual([]);
  expect(await check()).toEqual(['Transaction rate limit exceeded']);
});

it('takes several NFTs for one friend for what they are', async () => {
  await Promise.all([send('B', 0n), send('B', 0n), send('B', 0n)]);
  expect(await check('B', 0n)).toEqual([]);
});

it('reads what earlier versions kept in the secure store, once', async () => {
  const now = Date.now();
  const log = [{ txHash: 'old', timestamp: now, amount: 5, from: 'A', to: 'B' }];
  await secureStorage.setItem('zun_transaction_cache', JSON.stringify(log));
  await send();
  expect(await TransactionTracker.checkReplayAttack('old')).toBe(true);
  expect(await TransactionTracker.getTransactionCache()).toHaveLength(2);
  expect(await secureStorage.getItem('zun_transaction_cache')).toBeNull();
});

it('forgets what a clock that was ahead has written', async () => {
  const now = Date.now();
  jest.setSystemTime(now + 8_000 * HOUR);
  await check();
  await Promise.all(Array.from({ length: 20 }, () => send()));
  jest.setSystemTime(now);
  expect(await check('B', 5n)).toEqual([]);
});

it.each(['{damaged', '[null, {"txHash": "old", "timestamp": 1, "from": "A", "to": "B"}]'])(
  'never stands in the way of a payment (%s)',
  async (log) => {
    jest.spyOn(console, 'warn').mockImplementation();
    await storage.setItem('zun_transaction_cache', log);
    expect(await TransactionTracker.checkReplayAttack('new')).toBe(false);
    jest.spyOn(storage, 'multiSet').mockRejectedValue(new Error('disk full'));
    await expect(send()).resolves.toBeUndefined();
    expect(await check()).toEqual([]);
    jest.restoreAllMocks();
  },
);
