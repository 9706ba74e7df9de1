import { journalEntry } from '~/tests/support/journalEntry';
import { storage } from '@/platform/adapters';
import { journal } from './journal';

test('entries of another format are dropped, and the others are kept', async () => {
  const entry = journalEntry();
  const { lastValid, ...other } = entry;
  await storage.setItem('zun_send_journal', JSON.stringify([other, null, entry]));
  expect(await journal.findAll()).toEqual([entry]);
});
