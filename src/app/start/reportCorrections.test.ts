import { journalEntry } from '~/tests/support/journalEntry';
import * as dialogs from '@/platform/dialogs/dialogs';
import * as signers from '@/services/keyLoss/describeSigner';
import { lateOutcomes } from '@/services/transactions/lateOutcomes';
import { journal } from '@/services/transactions/send/journal/journal';
import type { JournalEntry } from '@/services/transactions/send/journal/journalEntry';
import { groupKey } from '@/services/transactions/send/signedGroups';
import { reportCorrections } from './reportCorrections';

const sentAt = new Date().setHours(14, 3) - 24 * 3_600_000 * 10;
const lease = { id: 'L', lastValid: 500 };

/** Returns the title and text of each dialog. The user reads them one after another. */
async function report(...entries: Partial<JournalEntry>[]): Promise<string[]> {
  await journal.clear();
  for (const entry of entries)
    await journal.add(journalEntry({ transactionId: entry.summary, sentAt, ...entry }));
  const shown: string[] = [];
  jest.spyOn(dialogs, 'showDialog').mockImplementation((title, message, buttons) => {
    shown.push(`${title}: ${message}`);
    buttons![0]!.onPress!();
  });
  for (let starts = 0; starts < 3; starts++) {
    await reportCorrections();
    await new Promise(setImmediate);
  }
  return shown;
}

test.each([
  ['sent', 'expired', /^Not Sent After All: .* did not confirm your .* from .*Nothing was sent/],
  ['failed', 'confirmed', /^Sent After All: .* has gone through/],
] as const)(
  'a payment that was called %s but is %s is named with its time, so that it can’t be taken for an equal one',
  async (told, status, message) => {
    const shown = await report({ summary: `600 ZUN to ${status}.zun`, told, status });
    expect(shown).toEqual([expect.stringMatching(message)]);
    expect(shown[0]).toContain(`(600 ZUN to ${status}.zun) from `);
  },
);

test('a claim is called one, as its tokens and their recipient alone would read as a payment', async () => {
  const key = groupKey({ purpose: 'claim', address: 'A', networkId: 'zun-mainnet' });
  const summary = 'DUST to carol.zun';
  const onCorrected = jest.fn();
  lateOutcomes.on('corrected', onCorrected);
  expect(await report({ key, summary, told: 'failed', status: 'confirmed' })).toEqual([
    expect.stringContaining('Your claim (DUST to carol.zun) from '),
  ]);
  expect(onCorrected.mock.calls).toMatchObject([[{ transactionId: summary }]]);
});

describe('of two rekeyings, of which the chain confirms only one', () => {
  const key = 'rekey:A:zun-mainnet';
  const bob = (name: string) => ({ key, lease, content: 'bob', summary: `${name} to Bob` });
  const carol = (name: string) => ({
    key,
    lease,
    content: 'carol',
    summary: `${name} to Carol`,
    sentAt: sentAt + 60_000,
  });
  beforeEach(() =>
    jest.spyOn(signers, 'describeSigner').mockResolvedValue('The key of Bob signs now.'),
  );

  test('if the earlier one came first, the later one, which was called sent, is the one that was not, and the user learns whose key signs', async () => {
    const shown = await report(
      { ...bob('1'), told: 'failed', status: 'confirmed' },
      { ...carol('1'), told: 'sent', status: 'expired' },
    );
    expect(shown).toEqual([
      expect.stringMatching(
        /^Not Sent After All: Your rekey \(1 to Carol\).* has not gone through, .*\(1 to Bob\).* first.*\n\nThe key of Bob signs now\.$/,
      ),
    ]);
  });

  test('one that was refused and has gone through is called a rekey, and the user learns whose key signs', async () => {
    expect(await report({ ...bob('2'), told: 'failed', status: 'confirmed' })).toEqual([
      expect.stringMatching(
        /^Sent After All: Your rekey \(2 to Bob\).*\n\nThe key of Bob signs now\.$/,
      ),
    ]);
  });

  test('whoever has changed their mind doesn’t miss the earlier one', async () => {
    const shown = await report(
      { ...bob('3'), told: 'sent', status: 'expired' },
      { ...carol('3'), told: 'sent', status: 'confirmed' },
    );
    expect(shown).toEqual([]);
  });
});

test('of two equal payments, of which the chain confirms only one, it doesn’t matter which', async () => {
  const shown = await report(
    { lease, transactionId: 'refused', told: 'failed', status: 'confirmed' },
    { lease, transactionId: 'sent', told: 'sent', status: 'expired' },
  );
  expect(shown).toEqual([]);
});

test('an equal payment from another phone doesn’t stand for one that was called sent here', async () => {
  const shown = await report(
    { lease, transactionId: 'own', summary: 'own', told: 'sent', status: 'expired' },
    { lease, transactionId: 'other', isFromOtherPhone: true, status: 'confirmed' },
  );
  expect(shown).toEqual([expect.stringMatching(/^Not Sent After All: .*\(own\)/)]);
});
