import { describeLastConnection, describePresence } from './deviceTexts';

const now = Date.parse('2026-03-10T12:00:00Z');
const ago = (hours: number) => new Date(now - hours * 3_600_000).toISOString();

test.each([
  [23, 'Connected today'],
  [36, 'Connected yesterday'],
  [6 * 24, 'Connected 6 days ago'],
  [7 * 24, 'Previously connected'],
])('connected %d hours ago', (hours, text) => {
  expect(describeLastConnection(ago(hours), now)).toBe(text);
});

test.each([
  [true, 5, 'Connected'],
  [false, 0.008, 'Available'],
  [false, 0.009, 'Remembered'],
])('connected: %s, seen %d hours ago', (connected, hours, text) => {
  const device = { id: 'a', name: 'Nano', type: 'ble', connected, lastSeen: ago(hours) } as const;
  expect(describePresence(device, now)).toBe(text);
});
