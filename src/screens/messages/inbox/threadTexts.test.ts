import { matchesSearch, preview, relativeTime } from './threadTexts';

const now = 1_750_000_000_000;

it.each([
  [-5, 'Now'],
  [59, 'Now'],
  [60, '1m'],
  [3_599, '59m'],
  [86_399, '23h'],
  [7 * 86_400 - 1, '6d'],
  [7 * 86_400, new Date(now - 7 * 86_400_000).toLocaleDateString()],
])('formats an age of %i seconds as %s', (seconds, text) => {
  expect(relativeTime(now - seconds * 1000, now)).toBe(text);
});

it.each([
  ['  ', true],
  ['bcd', true],
  ['new.', true],
  ['new ', false],
])('searches for "%s": %s', (search, isFound) => {
  const empty = { messages: [], lastMessageTimestamp: 0, unreadCount: 0 };
  expect(matchesSearch({ friendAddress: 'ABCDE', ...empty }, search, 'New.zun')).toBe(isFound);
});

it.each([
  ['received', 'confirmed', '“Hi”', undefined],
  ['sent', 'pending', 'You: Hi', undefined],
  ['sent', 'failed', 'Not sent: Hi', undefined],
  ['sent', 'failed', 'Not sent: Hi', { txId: 'B', note: '', isRefused: true }],
  ['sent', 'failed', 'Not confirmed yet: Hi', { txId: 'B', note: '' }],
] as const)('shows a message that is %s and %s as "%s"', (direction, status, text, attempt) => {
  const lastMessage = { id: 'A', threadId: 'B', content: 'Hi', timestamp: 1, fee: 1, attempt };
  const thread = { friendAddress: 'B', messages: [], lastMessageTimestamp: 1, unreadCount: 0 };
  expect(preview({ ...thread, lastMessage: { ...lastMessage, direction, status } })).toBe(text);
});
