import { DebugLogger } from './debugLog';

const original = { ...console };
let printed: unknown[][];
let logger: DebugLogger;

beforeEach(() => {
  printed = [];
  for (const level of ['log', 'warn', 'error'] as const) {
    console[level] = (...args: unknown[]) => void printed.push([level, ...args]);
  }
  logger = new DebugLogger();
  logger.interceptConsole();
});
afterEach(() => void Object.assign(console, original));

test('records errors and messages about Ledger devices, and still prints everything', () => {
  const cause = new Error('unplugged');
  console.log('started');
  console.warn('a ledger of accounts');
  console.warn('Ledger is asleep');
  console.error('Signing failed:', cause);
  console.error(Object.create(null)); // has no text form

  expect(logger.getLogs()).toMatchObject([
    { level: 'warn', message: 'Ledger is asleep' },
    { level: 'error', message: 'Signing failed: Error: unplugged', data: [cause] },
    { level: 'error' },
  ]);
  expect(logger.getLogs()[0]).not.toHaveProperty('data');
  expect(printed).toHaveLength(5);
});

test('keeps the last hundred entries and notifies its listeners', () => {
  const seen: number[] = [];
  logger.addListener(() => {
    throw new Error('broken listener');
  });
  const stop = logger.addListener((logs) => seen.push(logs.length));
  for (let i = 1; i <= 101; i++) logger.addDebugEntry(`entry ${i}`);

  expect(logger.getLogs()).toHaveLength(100);
  expect(logger.getLogs()[0]).toMatchObject({ level: 'log', message: '[DEBUG] entry 2' });
  logger.clearLogs();
  stop();
  logger.addDebugEntry('unseen');
  expect(seen.slice(-2)).toEqual([100, 0]);
});
