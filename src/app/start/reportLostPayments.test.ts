import * as dialogs from '@/platform/dialogs/dialogs';
import { journal, type JournalEntry } from '@/services/transactions/send/journal';
import { reportLostPayments } from './reportLostPayments';

test('a lost payment is named with its time, so that it can’t be taken for an equal one that was sent since', async () => {
  const lost: JournalEntry = {
    key: 'K',
    address: 'A',
    transactionId: 'ID',
    signed: [],
    sentAt: Date.now() - 2 * 3_600_000,
    summary: '600 ZUN to bob.zun',
    state: 'failed',
    turn: 0,
    told: 'sent',
  };
  await journal.add(lost, { key: 'another' });
  const dialog = jest.spyOn(dialogs, 'showDialog').mockReturnValue();
  await reportLostPayments();
  const [title, message, buttons] = dialog.mock.lastCall!;
  expect(title).toBe('Not Sent After All');
  expect(message).toContain('your transaction (600 ZUN to bob.zun) of 2 hours ago');
  buttons![0]!.onPress!();
  await new Promise(setImmediate);
  expect(await journal.findById('ID')).toMatchObject({ told: 'failed' });
});
