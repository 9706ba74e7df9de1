import { secureStorage, storage } from '@/platform/adapters';
import { TransactionTracker } from './paymentLimits';

const HOUR = 3_600_000;
const send = (to = 'B', amount = 5n) =>
  TransactionTracker.recordTransaction(`id${Math.random()}`, 'A', to, amount);
const check = (to = 'C', amount = 1n) => TransactionTracker.validateNewTransaction('A', to, amount);

beforeEach(async () => {
  jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate', 'queueMicrotask'], now: 1e12 });
  await storage.multiRemove(await storage.getAllKeys());
});
afterEach(() => jest.useRealTimers());

it('counts payments that complete at the same time, and limits them by hour and day', async () => {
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

it('reports identical payments within five minutes', async () => {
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

it('removes the payments of a deleted account, but still counts them', async () => {
  await Promise.all(Array.from({ length: 20 }, () => send()));
  await TransactionTracker.forgetAccount('A');
  expect(await TransactionTracker.getTransactionCache()).toEqual([]);
  expect(await check()).toEqual(['Transaction rate limit exceeded']);
});

it.each([
  ['in contracts', 0n],
  ['that are assets', 1n],
])('does not report several NFTs %s for one recipient as identical payments', async (_, amount) => {
  await Promise.all([send('B', amount), send('B', amount), send('B', amount)]);
  expect(await check('B', amount)).toEqual([]);
});

it('moves the log of earlier versions from the secure storage', async () => {
  const now = Date.now();
  const log = [{ txHash: 'old', timestamp: now, amount: 5, from: 'A', to: 'B' }];
  await secureStorage.setItem('zun_transaction_cache', JSON.stringify(log));
  await send();
  expect(await TransactionTracker.checkReplayAttack('old')).toBe(true);
  expect(await TransactionTracker.getTransactionCache()).toHaveLength(2);
  expect(await secureStorage.getItem('zun_transaction_cache')).toBeNull();
});

it('ignores entries with a time in the future, stored while the clock was wrong', async () => {
  const now = Date.now();
  jest.setSystemTime(now + 8_000 * HOUR);
  await check();
  await Promise.all(Array.from({ length: 20 }, () => send()));
  jest.setSystemTime(now);
  expect(await check('B', 5n)).toEqual([]);
});

it.each(['{damaged', '[null, {"txHash": "old", "timestamp": 1, "from": "A", "to": "B"}]'])(
  'allows payments if the log is damaged or can’t be written (%s)',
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
