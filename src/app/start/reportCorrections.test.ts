import * as dialogs from '@/platform/dialogs/dialogs';
import { lateOutcomes } from '@/services/transactions/lateOutcomes';
import { journal } from '@/services/transactions/send/journal';
import type { JournalEntry } from '@/services/transactions/send/journalEntry';
import { groupKey } from '@/services/transactions/send/signedGroups';
import { reportCorrections } from './reportCorrections';

const entry: Omit<JournalEntry, 'status' | 'transactionId'> = {
  key: 'K',
  address: 'A',
  signed: [],
  sentAt: new Date().setHours(14, 3) - 24 * 3_600_000 * 10,
  summary: '600 ZUN to bob.zun',
};

test.each([
  ['sent', 'expired', 'Not Sent After All', /did not confirm your .* of .*Nothing was sent/],
  ['failed', 'confirmed', 'Sent After All', /has gone through/],
] as const)(
  'a payment that was called %s but is %s is named with its time, so that it can’t be taken for an equal one',
  async (told, status, title, message) => {
    await journal.clear();
    await journal.add({ ...entry, transactionId: status, told, status }, { key: 'another' });
    const dialog = jest.spyOn(dialogs, 'showDialog').mockReturnValue();
    await reportCorrections();
    await new Promise(setImmediate);
    expect(dialog.mock.lastCall).toMatchObject([title, expect.stringMatching(message), [{}], {}]);
    expect(dialog.mock.lastCall![1]).toContain('(600 ZUN to bob.zun) of ');
    dialog.mock.lastCall![2]![0]!.onPress!();
    await new Promise(setImmediate);
    expect(await journal.findMisreported()).toEqual([]);
  },
);

test('if an earlier change came first, the later one, which was called sent, is the one that was not', async () => {
  await journal.clear();
  const earlier = { ...entry, transactionId: 'earlier', summary: 'to Bob' };
  const later = { ...earlier, transactionId: 'later', summary: 'to Carol', sentAt: Date.now() };
  const alternatives = [{ ...later, told: 'sent' as const }];
  await journal.add(
    { ...earlier, status: 'confirmed', told: 'failed', alternatives },
    { key: 'another' },
  );
  const dialog = jest.spyOn(dialogs, 'showDialog').mockReturnValue();
  await reportCorrections();
  await new Promise(setImmediate);
  const message = expect.stringMatching(
    /\(to Carol\).* has not gone through, .*\(to Bob\).* first/,
  );
  expect(dialog.mock.lastCall).toMatchObject(['Not Sent After All', message, [{}], {}]);
});

test('a claim is called one, as its tokens and their recipient alone would read as a payment, and its list learns of it', async () => {
  const onCorrected = jest.fn();
  lateOutcomes.on('corrected', onCorrected);
  await journal.clear();
  const key = groupKey({ purpose: 'claim', address: 'A', networkId: 'zun-mainnet' });
  const claim = { ...entry, key, transactionId: 'claim', summary: 'DUST to carol.zun' };
  await journal.add({ ...claim, status: 'confirmed', told: 'failed' }, { key: 'another' });
  const dialog = jest.spyOn(dialogs, 'showDialog').mockReturnValue();
  await reportCorrections();
  await new Promise(setImmediate);
  expect(dialog.mock.lastCall![1]).toContain('Your claim (DUST to carol.zun) of ');
  const corrected = { transactionId: 'claim', address: 'A', status: 'confirmed' };
  expect(onCorrected.mock.calls).toMatchObject([[corrected]]);
});
