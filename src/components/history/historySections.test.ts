import type { TransactionRecord } from '@/services/network/types';
import { formatRecentTime } from '@/utils/dateFormat';
import { completeRows, groupByTime } from './historySections';

const now = new Date(2026, 6, 15, 12);
const row = (id: string, date: Date, isArc200 = false) =>
  ({ id, timestamp: date.getTime(), isArc200 }) as TransactionRecord;

test('groups rows under today, yesterday or their month', () => {
  const rows = [
    row('in the future', new Date(2026, 6, 15, 12, 1)),
    row('midnight', new Date(2026, 6, 15, 0)),
    row('last night', new Date(2026, 6, 14, 23, 59)),
    row('this month', new Date(2026, 6, 13)),
    row('a year ago', new Date(2025, 6, 13)),
  ];
  const sections = groupByTime(rows, now).map(({ title, data }) => [
    title,
    ...data.map((r) => r.id),
  ]);
  expect(sections).toEqual([
    ['Today', 'in the future', 'midnight'],
    ['Yesterday', 'last night'],
    ['July 2026', 'this month'],
    ['July 2025', 'a year ago'],
  ]);
});

test('thousands of rows share a few date formatters, as phones are slow to create them', () => {
  const made = jest.spyOn(Intl, 'DateTimeFormat');
  const slow = (['toLocaleDateString', 'toLocaleTimeString', 'toLocaleString'] as const).map(
    (name) => jest.spyOn(Date.prototype, name), // each call creates one
  );
  const rows = Array.from({ length: 2000 }, (_, day) => row('', new Date(2026, 6, 13 - day)));
  groupByTime(rows, now);
  rows.forEach(({ timestamp }) => formatRecentTime(timestamp, now.getTime()));
  const calls = [made, ...slow].reduce((sum, { mock }) => sum + mock.calls.length, 0);
  expect(calls).toBeLessThan(5);
  jest.restoreAllMocks();
});

test('rows are hidden until all newer ones are loaded', () => {
  const rows = [row('a', now), row('token', now, true), row('old token', new Date(2025, 1), true)];
  const ids = (since?: number) => completeRows(rows, since).map(({ id }) => id);
  expect(ids(now.getTime())).toEqual(['a', 'token']);
  expect(ids()).toEqual(['a', 'token', 'old token']);
});
