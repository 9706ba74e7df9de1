import { describeEarlier, describeOutcome } from './outcomeTexts';

test.each([
  ['2026-07-15T14:03', 'at', '2026-07-15T14:05'],
  ['2026-07-14T14:03', 'yesterday at', '2026-07-15T13:50'], // not later today
  ['2026-07-14T23:59', 'yesterday at', '2026-07-15T00:01'],
  ['2026-07-15T00:01', 'at', '2026-07-14T23:59'], // the network's clock is ahead of the phone's
  ['2026-10-24T14:03', 'yesterday at', '2026-10-25T12:50'], // the clocks may have changed in between
  ['2026-07-14T14:03', 'on', '2026-07-15T14:05'],
])('what was sent on %s was sent "%s …" for whoever reads that on %s', (sent, when, now) => {
  jest.useFakeTimers({ now: new Date(now) });
  const outcome = { transactionId: 'T', status: 'confirmed', sentAt: Date.parse(sent) } as const;
  expect(describeEarlier(outcome)).toMatch(new RegExp(`^${when} (\\w{3},? )?\\d\\d:\\d\\d`));
  const isYesterdays = / from yesterday at \d/.test(describeOutcome(outcome).message);
  expect(isYesterdays).toBe(when === 'yesterday at');
  jest.useRealTimers();
});
