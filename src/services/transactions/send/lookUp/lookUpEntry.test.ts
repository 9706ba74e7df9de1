import { journalEntry } from '~/tests/support/journalEntry';
import { journal } from '@/services/transactions/send/journal/journal';
import { noteStatus } from '@/services/transactions/send/journal/noteStatus';
import { lookUpEntry } from './lookUpEntry';
import * as reading from './readStatus';

test('a refusal is not forgotten because of a look-up that began before it', async () => {
  const entry = journalEntry();
  await journal.add(entry);
  jest.spyOn(reading, 'readStatus').mockImplementation(async () => {
    await noteStatus(entry, 'refused', 'overspend');
    return 'unknown';
  });
  expect(await lookUpEntry(entry)).toMatchObject({ status: 'refused' });
  expect(await journal.findById('ID')).toMatchObject({ status: 'refused', refusal: 'overspend' });
});
