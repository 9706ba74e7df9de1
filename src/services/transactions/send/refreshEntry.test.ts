import { journalEntry } from '~/tests/support/journalEntry';
import { journal } from './journal';
import { noteStatus } from './noteStatus';
import * as reading from './readStatus';
import { refreshEntry } from './refreshEntry';

test('a refusal is not forgotten because of a look-up that began before it', async () => {
  const entry = journalEntry();
  await journal.add(entry);
  jest.spyOn(reading, 'readStatus').mockImplementation(async () => {
    await noteStatus(entry, 'refused', 'overspend');
    return 'unknown';
  });
  expect(await refreshEntry(entry)).toMatchObject({ status: 'refused' });
  expect(await journal.findById('ID')).toMatchObject({ status: 'refused', refusal: 'overspend' });
});
