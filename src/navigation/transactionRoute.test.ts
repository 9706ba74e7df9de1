import type { TransactionRecord } from '@/services/network/types';
import {
  deserializeTransactionFromNavigation,
  type SerializedTransaction,
  serializeTransactionForNavigation,
} from './transactionRoute';

const record: TransactionRecord = {
  id: 'ID',
  from: 'A',
  to: 'B',
  amount: 12_345_678_901_234_567_890n,
  fee: 1000n,
  timestamp: 1,
  type: 'arc200-transfer',
  contractId: 5,
  isArc200: true,
  note: 'Lunch',
  confirmedRound: 7,
};

const read = (changes: object) =>
  deserializeTransactionFromNavigation({
    ...record,
    ...changes,
  } as unknown as SerializedTransaction);

test('a transaction survives a saved navigation state unchanged', () => {
  const saved = JSON.stringify(serializeTransactionForNavigation(record));
  expect(deserializeTransactionFromNavigation(JSON.parse(saved))).toEqual(record);
});

test.each([
  ['-5', -5n, false],
  ['1e3', 1000, false],
  ['12.5', 12.5, false],
  ['many', 0, true],
  [undefined, 0, true],
])('an amount of %p reads as %p', (amount, expected, isReported) => {
  const warn = jest.spyOn(console, 'warn').mockImplementation();
  expect(read({ amount }).amount).toBe(expected);
  expect(warn).toHaveBeenCalledTimes(isReported ? 1 : 0);
  warn.mockRestore();
});

test('a missing or invalid round becomes undefined', () => {
  expect(read({ confirmedRound: undefined }).confirmedRound).toBeUndefined();
  expect(read({ confirmedRound: 'soon' }).confirmedRound).toBeUndefined();
});
