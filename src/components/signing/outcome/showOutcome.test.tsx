import { showDialog } from '@/platform/dialogs/dialogs';
import { showOutcome } from './showOutcome';

jest.mock('@/platform/dialogs/dialogs', () => ({ showDialog: jest.fn() }));

test.each([
  [undefined, ['OK']],
  [() => {}, ['Send Again', 'OK']],
])('only a dialog with "Send Again" says what that does', (onSendAgain, expected) => {
  const earlier = { transactionId: 'ID', status: 'sentEarlier', isConfirmed: false, sentAt: 1 };
  showOutcome(earlier as never, { subject: 'opt-in', onSendAgain });
  const [, message, buttons] = jest.mocked(showDialog).mock.lastCall!;
  expect(buttons!.map(({ text }) => text)).toEqual(expected);
  expect(message!.includes('makes a second opt-in')).toBe(onSendAgain !== undefined);
});
