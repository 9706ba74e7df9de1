import { formatRecentTime } from './dateFormat';

const now = new Date(2026, 6, 15, 12).getTime();

test.each([
  [-1, /^\d\d:\d\d/],
  [23.9, /^\d\d:\d\d/],
  [25, /^\w{3},? \d\d:\d\d/],
  [169, /^\d+\/\d+\/\d{4}$/],
])('a time %p hours ago is written like %p', (hours, expected) => {
  expect(formatRecentTime(now - hours * 3_600_000, now)).toMatch(expected);
});
